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
  type.fields<&MarketTile::statusLabel_>();
}

void MarketTile::Show(const MarketListing& offered, bool countsOne) {
  listing = offered;
  entityStatic = findDefinition<EntityStatic>(listing.itemId);
  itemSprite->object().setActive(entityStatic);
  itemSprite->setAlpha(1);
  if (entityStatic) showPicture(*itemSprite, entityStatic->IconRef);
  itemName_->setText(entityStatic ? nameOf(*entityStatic) : "");
  itemQuantity_->setText(listing.count > 1 || countsOne ? "x" + groupedNumber(listing.count) : "");
  itemCost_->setText(groupedNumber(listing.price));
  price_->setActive(entityStatic);
  if (statusLabel_) statusLabel_->setText("");
}

void MarketTile::SetStatus(const std::string& text) {
  itemSprite->setAlpha(0.5f);
  price_->setActive(false);
  if (statusLabel_) statusLabel_->setText(text);
}

}  // namespace quav
