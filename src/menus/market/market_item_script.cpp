#include "menus/market/market_item_script.h"

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/pointer.h"
#include "menus/social/player_names.h"
#include "model/rules/market/news_paper.h"

namespace quav {

void MarketItemScript::describe(TypeBuilder<MarketItemScript>& type) {
  type.base<MarketTile>();
  type.needs<&MarketItemScript::sellerNameLabel_, &MarketItemScript::buyCost_,
             &MarketItemScript::visitButton_>();
  type.operation("Buy", &MarketItemScript::Buy);
  type.operation("Visit", &MarketItemScript::Visit);
}

void MarketItemScript::Init(const PaperListing& offer) {
  Show(offer.listing);
  sellerNameLabel_->setText(playerName(offer.owner.playerName));
  buyCost_->setText(groupedNumber(offer.listing.price));
}

void MarketItemScript::SetSelected(bool selected) {
  if (std::exchange(selected_, selected) == selected) return;
  Tint(selected ? -SELECTION_COLOR_DELTA : SELECTION_COLOR_DELTA);
  auto& growing = visitButton_->require<TweenScale>();
  growing.onFinishedOnce.unsubscribeAll(this);
  if (selected) {
    ElementSelected(*this);
    visitButton_->setActive(true);
  } else {
    growing.onFinishedOnce.subscribe(this, [this] { visitButton_->setActive(false); });
  }
  growing.play(selected);
}

void MarketItemScript::Tint(float delta) {
  for (Widget* widget : object().allInChildren<Widget>(Inactive::include)) {
    if (!widget->object().isBelow(*visitButton_))
      widget->setColor(widget->color() + Color{delta, delta, delta, 0});
  }
}

// --- touches

void MarketItemScript::OnPressed(const PointerEvent&) {
  pressed_ = !selected_;
  if (pressed_) Tint(-SELECTION_COLOR_DELTA);
}

void MarketItemScript::OnReleased(const PointerEvent&) {
  if (std::exchange(pressed_, false)) Tint(SELECTION_COLOR_DELTA);
}

void MarketItemScript::OnClicked(const PointerEvent&) {
  SetSelected(!selected_);
  engine().pointer().endClick();  // its buttons come up below the finger
}

}  // namespace quav
