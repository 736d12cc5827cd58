#pragma once

#include "base/event.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class PurchasableItem;
class SpriteWidget;

// So many Shells or Star Pearls for real money, and what a sale adds to them.
class IAPPurchaseEntry final : public Component {
 public:
  static void describe(TypeBuilder<IAPPurchaseEntry>& type);

  void Init(const PurchasableItem& item);
  const PurchasableItem* itemData = nullptr;
  bool IsSaleWidgetVisible() const;
  Event<const PurchasableItem&> IAPPurchaseAttempt;

  void clicked() { IAPPurchaseAttempt(*itemData); }
  void OnFrame() override;

 private:
  void Refresh();  // sales begin and end

  Ref<Label> itemName_, currencyAmount_, currencyAmountOriginal_, costLabel_, saleText_, saleTime_;
  Ref<SpriteWidget> currencyPackSprite_, currencySprite_, buy_;
  Ref<SceneObject> saleWidget_;
  double nextRefresh_ = 0;  // when
};

}  // namespace quav
