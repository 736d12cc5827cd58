#include "menus/store/shop_price.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/entities/buying_entities.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/prices.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void ShopPrice::describe(TypeBuilder<ShopPrice>& type) {
  type.base<Component>();
  type.needs<&ShopPrice::currencySprite_, &ShopPrice::currencyLabel_>();
}

void ShopPrice::Show(const EntityStatic& entry, GameEntityBuy& command) {
  PlayerState& player = *GameServerState::Instance().activePlayer;
  if (isInStock(player, entry)) {
    return write(
        VykLocalization::getString("LABEL_INVENTORY_QUANTITY_IN_STORAGE",
                                   {{"{QUANTITY}", groupedNumber(player.inventory.count(entry.databaseId))}}),
        Style::good);
  }
  const InventoryEntityList price = command.cost(player);
  const EntityStatic* currency = price.empty() ? nullptr : price.front()->entity.Object();
  if (!currency) return write("", Style::good);
  currencySprite_->object().setActive(true);
  showPicture(*currencySprite_, currency->IconRef);
  showAffordable(*currencyLabel_, *price.front());
  currencyLabel_->setText(groupedNumber(price.front()->count));
  object().require<Layout>().reposition();
}

void ShopPrice::Refuse(const std::string& why) { write(why, Style::bad); }

void ShopPrice::write(const std::string& text, Style style) {
  const bool isGood = style == Style::good;
  currencySprite_->object().setActive(false);
  TextLook look = currencyLabel_->look();
  look.gradient = isGood;
  look.gradientTop = {0.98f, 0.96f, 0.04f, 1};
  look.gradientBottom = {0.45f, 0.82f, 0, 1};
  look.effectColor = isGood ? Color{0.004f, 0.29f, 0.02f, 1} : Color{0.29f, 0.003f, 0.02f, 1};
  currencyLabel_->setLook(look);
  currencyLabel_->setColor(Color());
  currencyLabel_->setText(text);
  object().require<Layout>().reposition();
}

}  // namespace quav
