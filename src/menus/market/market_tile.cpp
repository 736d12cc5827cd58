#include "menus/market/market_tile.h"

#include "base/numbers.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void MarketTile::describe(TypeBuilder<MarketTile>& type) {
  type.base<EntityStaticRepresentation>();
  type.needs<&MarketTile::itemSprite, &MarketTile::itemName_, &MarketTile::itemQuantity_,
             &MarketTile::itemCost_, &MarketTile::price_>();
  type.fields<&MarketTile::soldDrape_, &MarketTile::hideWhenSold_>();
}

void MarketTile::Show(const MarketListing& offered, bool countsOne) {
  listing = offered;
  entityStatic = findDefinition<EntityStatic>(listing.itemId);
  itemSprite->object().setActive(entityStatic);
  if (entityStatic) showPicture(*itemSprite, entityStatic->IconRef);
  itemName_->setText(entityStatic ? nameOf(*entityStatic) : "");
  itemQuantity_->setText(listing.count > 1 || countsOne ? "x" + groupedNumber(listing.count) : "");
  itemCost_->setText(groupedNumber(listing.price));
  price_->setActive(entityStatic);
}

void MarketTile::SetSold() {
  soldDrape_->setActive(true);
  for (const Ref<SceneObject>& hidden : hideWhenSold_) hidden->setActive(false);
  itemSprite->setAlpha(0.6f);
  itemQuantity_->setColor({1, 0.7f, 0.63f, 1});
  itemQuantity_->setEffectColor({0.64f, 0.29f, 0.09f, 1});
}

}  // namespace quav
