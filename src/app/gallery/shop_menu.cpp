#include "app/gallery/shop_menu.h"

#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/sprite_widget.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/notification_script.h"

namespace quav {

void Offer::describe(TypeBuilder<Offer>& type) { type.fields<&Offer::name, &Offer::icon, &Offer::price>(); }

void OfferRow::describe(TypeBuilder<OfferRow>& type) {
  type.base<Component>();
  type.needs<&OfferRow::buy_, &OfferRow::icon_, &OfferRow::title_, &OfferRow::price_>();
}

void OfferRow::Init(const Offer& offer) {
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
  for (const Offer& offer : offers_) {
    auto& row = row_->copy(scene(), &list_->object()).require<OfferRow>();
    row.Init(offer);
    row.buy_->clicked.subscribe(this, [this, offer] { startRoutine(buy(offer)); });
  }
  list_->reposition();
}

Routine<> ShopMenu::buy(Offer offer) {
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
