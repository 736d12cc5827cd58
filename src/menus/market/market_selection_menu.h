#pragma once

#include "ui/core/menu_script.h"

namespace quav {

// What a tap on the market leads to: buying from others, or the player's own stall. Whoever has not come far
// enough is told when it opens.
class MarketSelectionMenu final : public MenuScript {
 public:
  static void describe(TypeBuilder<MarketSelectionMenu>& type);
  void Init() override;

  void BuyButtonPressed();
  void SellButtonPressed();
  void DisplayOffers();  // coins for an advertisement

 protected:
  void Pop() override;

 private:
  Ref<SceneObject> openContent_, lockedContent_, offersButton_, sellNotification_;
  Ref<Label> lockedLabel_;
};

}  // namespace quav
