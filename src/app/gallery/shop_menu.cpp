#include "app/gallery/shop_menu.h"

#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/notification_script.h"

namespace quav {

void ShopOffer::describe(TypeBuilder<ShopOffer>& type) {
  type.fields<&ShopOffer::name, &ShopOffer::icon, &ShopOffer::price>();
}

void ShopOfferRow::describe(TypeBuilder<ShopOfferRow>& type) {
  type.base<Component>();
  type.needs<&ShopOfferRow::buy_, &ShopOfferRow::icon_, &ShopOfferRow::title_, &ShopOfferRow::price_>();
}

void ShopOfferRow::Init(const ShopOffer& offer) {
  icon_->setSprite(offer.icon);
  title_->setText(offer.name);
  price_->setText(std::to_string(offer.price));
}

void ShopMenu::describe(TypeBuilder<ShopMenu>& type) {
  type.base<MenuScript>();
  type.fields<&ShopMenu::offers_, &ShopMenu::row_>();
  type.needs<&ShopMenu::list_, &ShopMenu::purse_>();
}

void ShopMenu::Init() {
  MenuScript::Init();
  purse_->setText(std::to_string(coins_));
  for (const ShopOffer& offer : offers_) {
    auto& row = row_->copy(scene(), &list_->object()).require<ShopOfferRow>();
    row.Init(offer);
    row.buy_->clicked.subscribe(this, [this, offer] { startRoutine(buy(offer)); });
  }
  list_->reposition();
}

Routine<> ShopMenu::buy(ShopOffer offer) {
  if (offer.price > coins_)
    co_return co_await notify("You have no " + std::to_string(offer.price) + " coins.");
  if (!co_await confirm("Buy " + offer.name + " for " + std::to_string(offer.price) + " coins?")) co_return;
  coins_ -= offer.price;
  purse_->setText(std::to_string(coins_));
}

void MenuOpener::describe(TypeBuilder<MenuOpener>& type) {
  type.base<Component>();
  type.operation("Open", &MenuOpener::open);
}

void MenuOpener::open(std::string menuName) {
  if (auto* menu = UIManager::Instance()->PushMenu<MenuScript>(menuName)) menu->Init();
}

}  // namespace quav
