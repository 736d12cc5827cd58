#include "engine/platform/ads.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

namespace quav {
namespace {

constexpr std::string_view adNetwork = "Local", newsNetwork = "NewsFlash";

}  // namespace

void Ads::setUserAge(int years) { desk_.note(fmt::format("ads.setUserAge {}", years)); }
void Ads::setTrackingConsent(bool consent) { desk_.note(fmt::format("ads.setTrackingConsent {}", consent)); }
void Ads::setPrices(std::map<std::string, std::string> pricesByProduct) {
  prices_ = std::move(pricesByProduct);
}

void Ads::requestMediation(const std::string& userId, const std::string& parameters, bool forgetOld) {
  desk_.note("ads.requestMediation " + userId + " " + parameters);
  if (forgetOld) loaded_.clear();
  const auto [succeeds, delivery] = loads.take(true);
  tell(succeeds ? "mediationSucceeded" : "mediationFailed", {}, delivery);
}

std::string Ads::parameter(const std::string& placement, const std::string& name) const {
  const auto found = placements_.find(placement);
  if (found == placements_.end()) return "";
  const auto value = found->second.parameters.find(name);
  return value == found->second.parameters.end() ? "" : value->second;
}

void Ads::load(const std::string& placement, const std::string& parameters) {
  desk_.note("ads.load " + placement + " " + parameters);
  const auto [succeeds, delivery] = loads.take(has(placement));
  if (!succeeds) return tell("adDidFailLoad", {placement, adNetwork, "nothing to show"}, delivery);
  desk_.answer([this, placement] { loaded_.insert(placement); }, {.delay = delivery.delay});
  tell("adDidLoad", {placement, adNetwork}, delivery);
}

void Ads::show(const std::string& placement, const std::string& parameters, bool onlyWhenLoaded) {
  desk_.note("ads.show " + placement + " " + parameters);
  const bool canShow = has(placement) && (isLoaded(placement) || !onlyWhenLoaded);
  const auto [end, delivery] = showings.take(canShow ? End::rewarded : End::failed);
  loaded_.erase(placement);
  if (end == End::failed) return tell("adDidFailShow", {placement, adNetwork, "nothing to show"}, delivery);
  play(placement, adNetwork, secondsOf(placement), end == End::rewarded, delivery);
  const double pause = has(placement) ? placements_[placement].pause : 0;
  if (pause <= 0) return;
  resting_.insert(placement);
  desk_.answer([this, placement] { resting_.erase(placement); }, {.delay = secondsOf(placement) + pause});
}

double Ads::secondsOf(const std::string& placement) const {
  const auto found = placements_.find(placement);
  return found == placements_.end() ? 0 : found->second.seconds;
}

void Ads::play(const std::string& placement, std::string_view network, double seconds, bool isRewarded,
               Delivery delivery) {
  tell("adWillShow", {placement, network}, delivery);
  tell("adDidShow", {placement, network}, delivery);
  delivery.delay += seconds;
  if (isRewarded) tell("adRewarded", {placement}, delivery);
  tell("adDidDismiss", {placement, network}, delivery);
}

void Ads::loadNews(const std::string& placement, const std::string& parameters) {
  desk_.note("ads.loadNews " + placement + " " + parameters);
  const auto [succeeds, delivery] = loads.take(has(placement));
  if (!succeeds) return tell("newsFlashJsonDataFailed", {placement, "no news"}, delivery);
  for (const char* step :
       {"newsFlashJsonDataDownloaded", "newsFlashImageDataDownloaded", "imageDataDownloadComplete"}) {
    tell(step, {placement}, delivery);
  }
}

void Ads::showNews(const std::string& placement, int id) {
  desk_.note(fmt::format("ads.showNews {} {}", placement, id));
  if (!has(placement)) return tell("adDidFailShow", {placement, newsNetwork, "no news"});
  if (newsPage) newsPage(placement, id);
  play(placement, newsNetwork, secondsOf(placement), false, {});
}

std::string Ads::nativeAds(const std::string& placement) const {
  const auto found = placements_.find(placement);
  return found == placements_.end() ? "" : found->second.nativeAds;
}
void Ads::reportImpression(const std::string& placement, int id) {
  desk_.note(fmt::format("ads.reportImpression {} {}", placement, id));
}
void Ads::reportClick(const std::string& placement, int id) {
  desk_.note(fmt::format("ads.reportClick {} {}", placement, id));
}

void Ads::tell(const std::string& message, const std::vector<std::string_view>& fields, Delivery delivery) {
  desk_.answer([this, message,
                text = fmt::format("{}", fmt::join(fields, "&"))] { desk_.send(receiver_, message, text); },
               delivery);
}

}  // namespace quav
