#pragma once

#include <vector>

#include "engine/scene/routine.h"
#include "model/rules/market/news_paper.h"
#include "ui/core/menu_script.h"

namespace quav {

class MarketTile;
class PlayerPortrait;

// Asks whether to buy what somebody offers, and stays until the server has said whether it was still there.
class MarketBuyConfirmationScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<MarketBuyConfirmationScript>& type);

  static MarketBuyConfirmationScript* Push();  // to be initialised; none when it cannot be shown
  using MenuScript::Init;
  void Init(const PaperListing& offer);
  Ref<SceneObject> tile;  // over which it stands; without one it is in the middle

  void BuyItem();
  void VisitMarket();
  void OnFrame() override;

  Event<bool> Gone;         // somebody has bought it; whether this player has
  Event<> VisitUserMarket;  // the player wants to see the seller's stall; only with a listener

 private:
  Routine<> buy();
  void setBusy(bool busy);

  PaperListing offer_;
  Ref<MarketTile> item_;
  Ref<PlayerPortrait> sellerPortrait_;
  Ref<Label> sellerLabel_;
  Ref<SceneObject> frame_, choice_, buy_, visit_, waiting_;
};

}  // namespace quav
