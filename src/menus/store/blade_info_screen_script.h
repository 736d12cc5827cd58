#pragma once

#include <memory>

#include "engine/scene/component.h"

namespace quav {

class EntityStatic;
class FittedAnimation;
class Label;
class ScrollView;
class ShopPrice;
class SpriteWidget;
struct GameEntityBuy;

// The details of something in the shop, beside the list. Its button buys without dragging: the thing comes
// into the player's hand in the middle of what they see, or else on the nearest large piece of their land.
class BladeInfoScreenScript final : public Component {
 public:
  static void describe(TypeBuilder<BladeInfoScreenScript>& type);

  void Init(const EntityStatic& entry);
  void Refresh();  // the price, which may have changed
  void Hide();
  void BuyItem();

  void OnCreated() override;

 private:
  const EntityStatic* entry_ = nullptr;
  std::shared_ptr<GameEntityBuy> offered_;  // at the price that is shown
  Ref<Label> entityName_, entityDesc_, buyLabel_;
  Ref<SpriteWidget> entitySprite_, eggSprite_;
  Ref<FittedAnimation> entityAnim_;
  Ref<ShopPrice> price_;
  Ref<ScrollView> descriptionView_;
};

}  // namespace quav
