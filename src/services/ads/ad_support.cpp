#include "services/ads/ad_support.h"

#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "commands/purchases/advertisements.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "model/ports/interface_port.h"
#include "model/ports/login_port.h"
#include "model/ports/metrics_port.h"
#include "services/ads/ad_network_manager.h"

namespace quav {
namespace {

bool isOfferWall(const std::string& placement) { return placement.starts_with("offerwall_"); }

// Those that the player chooses to see, for what they bring.
bool isRewardedFilm(const std::string& placement) {
  return placement == "speed_up_video" || placement == "watch_video_earn_coins";
}

// The server knows what the player has done there.
void askForRewards(const AdReport& ad) {
  if (!isOfferWall(ad.placement)) return;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameCheckForRewards>(ad.placement, ad.network, ad.eventName));
}

}  // namespace

void AdSupport::OnCreated() {
  const auto service = AdNetworkManager::Instance();
  service->onAdDidShow.subscribe(this, [this](const AdReport& ad) {
    if (ad.network != "NewsFlash") ++shown_;  // which pays nothing
  });
  service->onAdReward.subscribe(this, [this](const std::string&) { ++rewarded_; });
  service->onAdDidDismiss.subscribe(this, askForRewards);
  service->onSendReport.subscribe(this, &AdSupport::sendReport);
  service->onMediationSucceeded.subscribe(this, &AdSupport::preloadAnew);
}

void AdSupport::preload(const std::string& placement) {
  if (!preloaded_.insert(placement).second) return;
  Log::info("AdSupport: LoadPlacement {}", placement);
  AdNetworkManager::ads().load(placement);
}

// --- what the service says of a placement

namespace {

template <class T>
T numberOf(const std::string& placement, const char* name) {
  return readNumber<T>(AdNetworkManager::ads().parameter(placement, name), NumberStyle::integer).value_or(0);
}

}  // namespace

std::int64_t AdSupport::GetFrequencyExpiryTime(const std::string& placement) const {
  return numberOf<std::int64_t>(placement, "end_frequency_ms");
}
std::int64_t AdSupport::GetCappingExpiryTime(const std::string& placement) const {
  return numberOf<std::int64_t>(placement, "end_capping_ms");
}
std::int32_t AdSupport::GetCappingLimit(const std::string& placement) const {
  return numberOf<std::int32_t>(placement, "impression_cap");
}
std::int32_t AdSupport::GetCappingViews(const std::string& placement) const {
  return numberOf<std::int32_t>(placement, "impression_count");
}

// --- showing

void AdSupport::show(const std::string& placement, Finished finished, bool tellsFailure) {
  startRoutine(play(placement, std::move(finished), tellsFailure));
}

Routine<> AdSupport::play(std::string placement, Finished finished, bool tellsFailure) {
  struct : Tracked {
    bool hasBegun = false, isEarned = false, isOver = false;
  } ad;
  const auto service = AdNetworkManager::Instance();
  const auto when = [&](Event<const AdReport&>& event, std::function<void()> then) {
    event.subscribe(&ad, [&placement, then](const AdReport& report) {
      if (report.placement == placement) then();
    });
  };
  const auto fail = [&ad] { ad.isOver = !ad.hasBegun; };
  when(service->onAdDidShow, [&ad] { ad.hasBegun = true; });
  when(service->onAdDidDismiss, [&ad] { ad.isOver = true; });
  when(service->onAdDidFailLoad, fail);
  when(service->onAdDidFailShow, fail);
  service->onAdReward.subscribe(&ad, [&](const std::string& of) { ad.isEarned |= of == placement; });

  // Somebody may be waiting behind a locked screen, and no service is sure to answer.
  constexpr double patience = 15;
  const double latest = engine().time() + patience;
  Log::info("AdSupport: ShowPlacement {}", placement);
  AdNetworkManager::ads().show(placement);
  if (isRewardedFilm(placement)) MetricsPort::current().LogEvent("watch_rewarded_ad", {});
  co_await until([&] { return ad.isOver || (!ad.hasBegun && engine().time() > latest); });

  if (!ad.hasBegun && tellsFailure) {
    InterfacePort::current().DisplayNotification(isOfferWall(placement) ? "NO_OFFERWALL_AVAILABLE"
                                                                        : "NO_MORE_REWARDED_VIDEOS");
  }
  // Some networks never tell of a reward.
  const bool isEarned = ad.isEarned || needsNoReward();
  if (finished) finished(!ad.hasBegun ? Ending::notShown : isEarned ? Ending::earned : Ending::closed);
}

// --- what the service wants to be known

void AdSupport::sendReport(const std::string& event, const std::string& key, const std::string& data) {
  std::map<std::string, std::string> report;
  if (const std::string user = LoginPort::current().login().userGameId; !user.empty()) {
    report["user_game_id"] = report["vyk_id"] = user;
  }
  const std::int32_t level = GameServerState::Instance().local->loginInfo.level;
  if (level != -1) report["level"] = std::to_string(level);
  if (report.emplace(key, data).second) MetricsPort::current().LogEvent(event, report);
}

}  // namespace quav
