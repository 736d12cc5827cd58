#pragma once

#include <memory>

#include "base/event.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class Layout;
class LootBagItem;
class Offer;
class PurchasableItem;
class SpriteWidget;
class Template;

// One pack: the best of what is in it, and what it costs.
class SpecialIAPWidget final : public Component {
 public:
  static constexpr std::size_t MAX_ITEMS_DISPLAYED = 4;

  static void describe(TypeBuilder<SpecialIAPWidget>& type);

  void Init(const PurchasableItem& item, const Offer& offer);
  void TriggerPurchaseItem() { PurchaseItem(); }
  Event<> PurchaseItem;

  void OnFrame() override;  // the price may become a time to wait, and that goes by

 private:
  void AddFeaturedItem(const LootBagItem& item);

  std::shared_ptr<Template> tableItemTemplate_;
  Ref<SceneObject> priceSticker_;
  Ref<Label> salePercent_, percentLabel_, packTitle_, footerLabel_, buyLabel_;
  Ref<SpriteWidget> buy_;
  Ref<Layout> featuredItems_;
  const PurchasableItem* item_ = nullptr;
};

}  // namespace quav
