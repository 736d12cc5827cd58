#include "menus/purchases/special_iap_widget.h"

#include "base/numbers.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/purchases/buying_products.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/store_catalog_configuration.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {

void SpecialIAPWidget::describe(TypeBuilder<SpecialIAPWidget>& type) {
  type.base<Component>();
  type.needs<&SpecialIAPWidget::priceSticker_, &SpecialIAPWidget::salePercent_,
             &SpecialIAPWidget::percentLabel_, &SpecialIAPWidget::packTitle_, &SpecialIAPWidget::footerLabel_,
             &SpecialIAPWidget::buy_, &SpecialIAPWidget::buyLabel_, &SpecialIAPWidget::featuredItems_,
             &SpecialIAPWidget::tableItemTemplate_>();
  type.operation("TriggerPurchaseItem", &SpecialIAPWidget::TriggerPurchaseItem);
}

void SpecialIAPWidget::Init(const PurchasableItem& item, const Offer& offer) {
  item_ = &item;
  object().setName(item.name());
  packTitle_->setText(VykLocalization::getString(item.name()));
  const std::string about = offer.bonusItems.empty() ? "" : offer.bonusItems.front()->description;
  salePercent_->setText(about.empty() ? "" : VykLocalization::getString(about));
  priceSticker_->setActive(VykLocalization::hasString(about + "_PERCENT"));
  percentLabel_->setText(VykLocalization::getString(about + "_PERCENT"));

  std::vector<LootBagItem> all;
  if (const InventoryEntityPtr goods = item.goods()) {
    all.emplace_back(goods->getDatabaseID(), cut32(goods->count));
  }
  for (const auto& bag : offer.bonusItems) {
    all.insert(all.end(), bag->fixedItems.begin(), bag->fixedItems.end());
    all.insert(all.end(), bag->tableItems.begin(), bag->tableItems.end());
  }
  for (std::size_t i = 0; i < std::min(all.size(), MAX_ITEMS_DISPLAYED); ++i) AddFeaturedItem(all[i]);
  featuredItems_->reposition();
  footerLabel_->object().setActive(all.size() > MAX_ITEMS_DISPLAYED);
}

// A server writes bags out whole, but for their looks: those are the catalogue's.
void SpecialIAPWidget::AddFeaturedItem(const LootBagItem& item) {
  const auto* known = findDefinition<EntityStatic>(item.getDatabaseID());
  const EntityStatic* entity = known ? known : item.getStaticData();
  if (!entity) return;
  SceneObject& made = tableItemTemplate_->copy(scene(), &featuredItems_->object());
  made.require<EntityStaticRepresentation>().entityStatic = entity;
  showPicture(made.find("Picture")->require<SpriteWidget>(), *entity);
  auto& count = made.find("Count")->require<Label>();
  count.setText("x" + groupedNumber(item.count));
  count.object().setActive(item.count != 1);
}

void SpecialIAPWidget::OnFrame() {
  if (item_) showPrice(*item_, *buy_, *buyLabel_);
}

}  // namespace quav
