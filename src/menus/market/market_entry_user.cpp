#include "menus/market/market_entry_user.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/market/stall.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// A second change of the same listing would meet an empty place, and the server would refuse both.
bool isTakenBack(std::int32_t slot) {
  return isOutstanding<GameMarketDelist>([slot](const auto& delist) { return delist.slot == slot; });
}

}  // namespace

void MarketEntryUser::describe(TypeBuilder<MarketEntryUser>& type) {
  using Entry = MarketEntryUser;
  type.base<MarketTile>();
  type.needs<&Entry::plusIcon_, &Entry::lockIcon_, &Entry::advertiseIcon_, &Entry::unlock_, &Entry::collect_,
             &Entry::unlockCost_, &Entry::earnings_, &Entry::backing_>();
  type.fields<&Entry::backingColorDisabled_>();
  type.operation("Choose", &Entry::Choose);
}

void MarketEntryUser::OnCreated() { quantityOutline_ = itemQuantity_->look().effectColor; }

void MarketEntryUser::Init(const PlayerMarket& stall, std::int32_t slot, bool isOwn) {
  slotIndex = slot;
  isOwn_ = isOwn;
  const auto found = stall.listings.find(slot);
  const bool isListed = slot < stall.size && found != stall.listings.end();
  Show(isListed ? found->second : MarketListing(), isListed);
  state_ = stateOf(stall);
  if (state_ != State::offered) itemName_->setText(status());
  plusIcon_->setActive(isOwn && state_ == State::empty);
  lockIcon_->setActive(state_ == State::locked);
  advertiseIcon_->setActive(state_ == State::offered && listing.advertise >= 0);
  unlock_->setActive(state_ == State::forSale);
  unlockCost_->setText(groupedNumber(tuning().marketSlotCost));
  const bool canCollect = isOwn && state_ == State::sold;
  collect_->setActive(canCollect);
  earnings_->setText(groupedNumber(listing.price));
  if (canCollect || state_ == State::returning)
    price_->setActive(false);  // a button tells it, or nothing does
  const bool isUsable =
      isOwn ? state_ != State::locked && state_ != State::returning : state_ == State::offered;
  refreshColors();
  backing_->setUsable(isUsable, Change::atOnce);
}

void MarketEntryUser::refreshColors() {
  constexpr Color half{0.5f, 0.5f, 0.5f, 1};
  const bool isSold = state_ == State::sold, isUnreachable = state_ == State::unreachable;
  itemName_->setColor(isSold ? Color{1, 0.5f, 0.5f, 1} : Color());
  itemSprite->setColor(isSold ? half : Color());
  itemQuantity_->setColor(isSold ? half : Color());
  itemQuantity_->setEffectColor(isSold ? quantityOutline_ - Color{0.5f, 0.5f, 0.5f, 0} : quantityOutline_);
  Color backing = backingColorDisabled_;
  if (state_ == State::offered || isUnreachable) backing = {0.93f, 0.8f, 0.6f, 1};
  if (isUnreachable) {
    // It stays so: another stall has other tiles.
    for (Widget* widget : object().allInChildren<Widget>(Inactive::include))
      if (widget != itemName_.get()) widget->setColor(widget->color() * half);
    backing = backing * half;
  }
  backing_->setColors(
      {.normal = backing, .hovered = backing, .pressed = backing * half, .disabled = backing});
}

MarketEntryUser::State MarketEntryUser::stateOf(const PlayerMarket& stall) const {
  if (slotIndex >= stall.size) return isOwn_ && slotIndex == stall.size ? State::forSale : State::locked;
  if (listing.itemId == 0) return State::empty;
  if (stall.isSold(slotIndex)) return State::sold;
  if (isOwn_ && isTakenBack(slotIndex)) return State::returning;
  const bool isTooEarly =
      !isOwn_ && entityStatic && GameServerState::Instance().activePlayer->info.level < entityStatic->level;
  return isTooEarly ? State::unreachable : State::offered;
}

std::string MarketEntryUser::status() const {
  switch (state_) {
    case State::empty:
      return isOwn_ ? Localize_Get("LABEL_TAP_TO_LIST") : "";
    case State::sold:
      return Localize_Get(isOwn_ ? "LABEL_MARKET_COLLECT" : "LABEL_SOLD");
    case State::returning:
      return Localize_Get("LABEL_MARKET_COMING_BACK");
    case State::unreachable: {
      return VykLocalization::getString("LABEL_UNLOCKS_AT_LEVEL",
                                        {{"{LEVEL}", std::to_string(entityStatic->level)}});
    }
    default:
      return "";
  }
}

}  // namespace quav
