#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "model/rules/market/player_market.h"

namespace quav {

class ItemQuantitySlider;
class Label;
class MarketTile;
class ProgressBar;
class TableLayout;
class Template;
class Toggle;
class TweenScale;
class VaultEntryScript;

// Puts something up for sale: the player drags it out of a list of what they have, and says how many there
// shall be and for how much.
class SellItemProcessManager final : public Component {
 public:
  static void describe(TypeBuilder<SellItemProcessManager>& type);

  void Init(std::int32_t slot);
  void FinishProcess();
  Event<> Complete;

 private:
  void fillList();
  std::ptrdiff_t tilesInView() const;
  void EnableDropZoneHighlight(bool enabled);
  void dropped(VaultEntryScript& tile);
  void tapped(VaultEntryScript& tile);
  void choose(VaultEntryScript& tile);
  void setQuantity(int quantity);
  void setPrice(int price);

  std::shared_ptr<Template> vaultEntryTemplate_;
  std::vector<Color> colors_;  // of the bar, by the room that is left in the vault
  Ref<TableLayout> itemGrid_;
  Ref<SceneObject> reparentTarget_, nothing_;
  Ref<MarketTile> itemDisplay_;
  Ref<TweenScale> starBurst_;  // around it, while something can be dropped there
  Ref<SceneObject> instructions_, sliders_;
  Ref<ItemQuantitySlider> itemQuantity_, costQuantity_;
  Ref<Toggle> advertiseInMarket_;
  Ref<Label> capacityLabel_;
  Ref<ProgressBar> capacityBar_;

  Ref<VaultEntryScript> chosen_;
  MarketListing listing_;
};

}  // namespace quav
