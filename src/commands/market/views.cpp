#include "commands/market/views.h"

#include "commands/market/stall.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/last_viewed.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/rules/market/news_paper.h"
#include "model/rules/market/stall.h"
#include "model/rules/roles.h"

namespace quav {

// --- asking

ValidationCode GameMarketView::checkValidity(PlayerState& player) {
  return isMarketOpen(player) ? ValidationCode::SUCCESS : ValidationCode::INSUFFICIENT_LEVEL;
}

ValidationCode GameMarketPaper::checkValidity(PlayerState& player) {
  if (!isMarketOpen(player)) return ValidationCode::INSUFFICIENT_LEVEL;
  const bool isNew = player.latestPaper.isValid() &&
                     player.latestPaper.elapsedSeconds(when) < tuning().paperValidityDuration;
  return isNew ? ValidationCode::TIMER_DELAYED : ValidationCode::SUCCESS;
}

// --- ResponseMarketView

void ResponseMarketView::ownKeys(JsonKeys& json) {
  if (json.writing() && market) json.writing()->add("data", market->toJson(true));
  if (json.reading()) {
    market = std::make_shared<PlayerMarket>(json.dataFormat(), json.reading()->getJsonObject("data"), true);
  }
}

namespace {

template <class Records>
void copySlot(Records& to, const Records& from, std::int32_t slot) {
  to.erase(slot);
  if (const auto found = from.find(slot); found != from.end()) to.insert(*found);
}

// While the server answered, the player went on: it does not know these commands yet.
void keepUnsentChanges(PlayerMarket& stall, const PlayerMarket& before) {
  if (before.lastModified.isAfter(stall.lastModified)) stall.lastModified = before.lastModified;
  for (const auto& command : GameServerStateBase::Instance().currentQueue->commands()) {
    if (!command) continue;
    if (const auto* change = dynamic_cast<const MarketSlotCommand*>(&command->inner())) {
      copySlot(stall.listings, before.listings, change->slot);
      copySlot(stall.soldItems, before.soldItems, change->slot);
    } else if (command->inner().commandType() == GameMarketUnlockSlot::commandCode) {
      stall.size = before.size;
    }
  }
  // Nobody but the player asks for help, so that is always known here.
  stall.boatRequests = before.boatRequests;
  std::erase_if(stall.boatAssists,
                [&](const auto& help) { return !stall.boatRequests.contains(help.first); });
}

}  // namespace

// The player's own stall is the same object in both places, so that menus see what commands do to it. The
// answer itself becomes part of the snapshot afterwards, and so keeps its own.
void ResponseMarketView::internalProcess(PlayerState& player, MetricsData&) {
  const auto stall = std::make_shared<PlayerMarket>(*market);
  if (stall->owner && stall->owner->user == player.info.userId) {
    if (GameServerStateBase::isForFrontEnd && player.market) keepUnsentChanges(*stall, *player.market);
    player.market = stall;
  }
  if (!GameServerStateBase::isForFrontEnd) return;
  GameServerStateBase& game = GameServerStateBase::Instance();
  game.lastViewed->market = stall;
  if (game.lastViewed->paper) markSoldAds(*game.lastViewed->paper);
  game.marketupdated();
}

void ResponseMarketView::markSoldAds(NewsPaper& paper) const {
  if (!market->owner) return;
  for (PaperListing& ad : paper.ads) {
    if (ad.owner.user != market->owner->user) continue;
    const auto found = market->listings.find(ad.listing.marketSlot);
    const bool isThere = found != market->listings.end() && found->second.isSameAs(ad.listing);
    if (!isThere || market->isSold(found->first)) ad.status = ListingStatus::SOLD;
  }
}

// --- ResponseMarketPaper

void ResponseMarketPaper::ownKeys(JsonKeys& json) {
  if (json.writing() && paper) {
    const PlayerState& reader = *GameServerStateBase::Instance().activePlayer;
    json.writing()->add("data", paper->toJson(reader.info.clientVersion, true));
  }
  if (json.reading()) {
    paper = std::make_shared<NewsPaper>(json.dataFormat(), json.reading()->getJsonObject("data"), true);
  }
}

void ResponseMarketPaper::internalProcess(PlayerState& player, MetricsData&) {
  player.latestPaper = when;
  if (!GameServerStateBase::isForFrontEnd) return;
  GameServerStateBase& game = GameServerStateBase::Instance();
  if (!paper->ads.empty() || !game.lastViewed->paper) game.lastViewed->paper = paper;
  game.marketupdated();
}

}  // namespace quav
