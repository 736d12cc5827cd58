#pragma once

#include "base/event.h"
#include "engine/math.h"
#include "menus/market/market_tile.h"

namespace quav {

class Button;

// A slot of a stall. In the player's own it is there to be used, in another's what lies in it can be bought.
class MarketEntryUser final : public MarketTile {
 public:
  // Returning is what the player has taken back, until the server has heard of it. Unreachable is what only
  // higher levels may have. Of the locked slots the next one is for sale.
  enum class State { empty, offered, returning, sold, unreachable, forSale, locked };

  static void describe(TypeBuilder<MarketEntryUser>& type);

  void Init(const PlayerMarket& stall, std::int32_t slot, bool isOwn);
  State state() const { return state_; }
  std::int32_t slotIndex = 0;

  Event<> Chosen;
  void Choose() { Chosen(); }

  void OnCreated() override;

 private:
  State stateOf(const PlayerMarket& stall) const;
  std::string status() const;  // in place of the item's name; empty for what can be had
  void refreshColors();

  State state_ = State::empty;
  bool isOwn_ = false;
  Ref<Button> backing_;
  Color backingColorDisabled_, quantityOutline_;
  Ref<SceneObject> plusIcon_, lockIcon_, advertiseIcon_;
  Ref<SceneObject> unlock_, collect_;
  Ref<Label> unlockCost_, earnings_;
};

}  // namespace quav
