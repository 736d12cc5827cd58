#include "services/ads/ad_data_requester.h"

#include <fmt/ranges.h>

#include "base/clock.h"
#include "base/log.h"
#include "base/ordered_map.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "client/server/server_addresses.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/platform/platform.h"
#include "engine/platform/store.h"
#include "foundation/device/client_version.h"
#include "localization/vyk_localization.h"
#include "model/player/player_state.h"
#include "services/ads/ad_network_manager.h"

namespace quav {
namespace {

constexpr std::int64_t patience = 10'000, hour = 60 * millisPerMinute;

// What the service chooses by: "game=quav2&platform=android&...".
std::string describePlayer(const PlayerState& player, bool isChild) {
  OrderedMap<std::string, std::string> facts;
  for (const auto& [name, value] : player.adData.currentData) facts[toLower(name)] = value;
  const PlayerInfo& info = player.info;
  facts["game"] = "quav2";
  facts["platform"] = "android";
  facts["lang"] = VykLocalization::CurrentLanguage();
  facts["vyk_id"] = info.userGameId;
  facts["user_game_id"] = info.userGameId;
  facts["level"] = std::to_string(info.level);
  facts["client_revision"] = std::to_string(info.clientVersion);
  facts["client_version"] = ClientVersion::GetClientVersionString();
  facts["static_data_revision"] = std::to_string(info.staticDataVersion);
  facts["time_between_session"] =
      std::to_string(GameServerState::Instance().local->sessions.timeBetweenSessions);
  facts["play_time"] = std::to_string(player.activeTime);
  facts["isChild"] = isChild ? "1" : "0";
  std::vector<std::string> pairs;
  for (const auto& [name, value] : facts) pairs.push_back(name + "=" + value);
  return fmt::format("{}", fmt::join(pairs, "&"));
}

}  // namespace

std::int64_t AdDataRequester::now() const { return engine().clock().bootMillis(); }

void AdDataRequester::OnCreated() {
  const auto service = AdNetworkManager::Instance();
  const auto finish = [this](std::int64_t pause) {
    isAsking_ = false;
    waitFor(pause);
  };
  service->onMediationSucceeded.subscribe(this, [finish] { finish(hour); });
  service->onMediationFailed.subscribe(this, [finish] { finish(2 * hour - patience); });
  Store& store = engine().platform().store();
  store.onOpened.subscribe(this, &AdDataRequester::sendPrices);
  store.onBought.subscribe(this, [this](const Product&) { hasBought_ = true; });
  GameServerState::Instance().AdSegmentDataUpdated.subscribe(this, [this] {
    if (!hasBought_) return;
    hasNews_ = true;
    GameServerState::Instance().AdSegmentDataUpdated.unsubscribeAll(this);  // later purchases can wait
  });
}

void AdDataRequester::OnFrame() {
  const GameServerState& game = GameServerState::Instance();
  if (isAsking_) {
    if (now() <= next_) return;
    Log::warning("Warning, did not receive mediation callback in time ... Continuing Without");
    isAsking_ = false;
    waitFor(2 * hour - patience);
  }
  if (!game.ready() || game.activePlayer->info.userGameId.empty()) return;
  constexpr int offersBegin = 3;
  const int level = game.activePlayer->info.level;
  const bool hasGrown = std::exchange(level_, level) != level && level == offersBegin;
  if (hasGrown || std::exchange(hasNews_, false) || now() >= next_) requestMediationData(*game.activePlayer);
}

void AdDataRequester::requestMediationData(const PlayerState& player) {
  isAsking_ = true;
  waitFor(patience);
  const auto last = VykAuth::Instance()->Plugin->LastLogin();
  const bool isChild = VykAuth::Instance()->Plugin->IsChild();
  const std::string environment = GameEnvironment();
  const std::string& id = player.info.userGameId;
  Ads& ads = AdNetworkManager::ads();
  if (last) ads.setUserAge(last->consentAge);
  ads.setTrackingConsent(!isChild);  // no child can give it
  ads.requestMediation(environment == "live" ? id : id + "@" + environment, describePlayer(player, isChild),
                       true);
  if (engine().platform().store().isOpen()) sendPrices();
}

void AdDataRequester::sendPrices() {
  std::map<std::string, std::string> prices;
  for (const Product& product : engine().platform().store().products())
    prices[product.id] = product.priceText;
  AdNetworkManager::ads().setPrices(std::move(prices));
}

}  // namespace quav
