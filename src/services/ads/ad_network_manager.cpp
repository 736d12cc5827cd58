#include "services/ads/ad_network_manager.h"

#include "base/log.h"
#include "engine/audio/audio.h"
#include "engine/platform/ads.h"
#include "engine/platform/platform.h"
#include "json/json_serializer.h"
#include "services/ads/local_ads.h"

namespace quav {
namespace {

// At most so many; the last one keeps what is left of the text.
std::vector<std::string> fieldsOf(std::string_view text, std::size_t most = std::string::npos) {
  std::vector<std::string> fields;
  while (true) {
    const std::size_t end = fields.size() + 1 == most ? text.npos : text.find('&');
    fields.emplace_back(text.substr(0, end));
    if (end == text.npos) return fields;
    text.remove_prefix(end + 1);
  }
}

}  // namespace

void AdNetworkManager::describe(TypeBuilder<AdNetworkManager>& type) {
  using Self = AdNetworkManager;
  type.base<Component>();
  type.operation("mediationSucceeded",
                 &Self::tellMediation<"mediation succeeded", &Self::onMediationSucceeded>);
  type.operation("mediationFailed", &Self::tellMediation<"mediation failed", &Self::onMediationFailed>);
  type.operation("adDidLoad", &Self::tellReport<"ad did load", &Self::onAdDidLoad, 2>);
  type.operation("adDidFailLoad", &Self::tellReport<"ad did fail", &Self::onAdDidFailLoad, 3>);
  type.operation("adWillShow", &Self::tellReport<"ad will show", &Self::onAdWillShow, 2>);
  type.operation("adDidShow", &Self::tellReport<"ad did show", &Self::onAdDidShow, 2>);
  type.operation("adDidFailShow", &Self::tellReport<"ad did fail", &Self::onAdDidFailShow, 3>);
  type.operation("adDidDismiss", &Self::tellReport<"ad did dismiss", &Self::onAdDidDismiss, 2>);
  type.operation("adWasClicked", &Self::tellReport<"ad was clicked", &Self::onAdWasClicked, 4>);
  type.operation("adRewarded", &Self::adRewarded);
  type.operation("sendReport", &Self::sendReport);
  type.operation("newsFlashJsonDataDownloaded",
                 &Self::tellPlacement<"newsFlashJsonDataDownloaded", &Self::onNewsFlashJsonDataDownloaded>);
  type.operation("newsFlashImageDataDownloaded",
                 &Self::tellPlacement<"newsFlashImageDataDownloaded", &Self::onNewsFlashImageDataDownloaded>);
  type.operation(
      "imageDataDownloadComplete",
      &Self::tellPlacement<"imageDataDownloadComplete", &Self::onNewsFlashImageDataDownloadComplete>);
  type.operation("newsFlashJsonDataFailed",
                 &Self::tellFailure<"newsFlashJsonDataFailed", &Self::onNewsFlashJsonDataFailed>);
  type.operation("newsFlashImageDataFailed",
                 &Self::tellFailure<"newsFlashImageDataFailed", &Self::onNewsFlashImageDataFailed>);
}

Ads& AdNetworkManager::ads() {
  Instance();
  return Engine::current().platform().ads();
}

std::vector<NativeAd> AdNetworkManager::GetNativeAdPlacement(const std::string& placement) {
  const Value json = JsonSerializer::Decode(ads().nativeAds(placement));
  if (!json.isTable()) return {};
  try {
    return fromJson<std::vector<NativeAd>>(JsonObject(json).peek("ad_list"));
  } catch (const Error& error) {
    Log::warning("The advertisements of {} cannot be read: {}", placement, error.what());
    return {};
  }
}

// --- the sound

void AdNetworkManager::OnCreated() {
  engine().platform().ads().setReceiver(object().name());
  offerLocalAds(*this);
  // Before everybody else hears of it. News are read while the song goes on.
  onAdDidShow.subscribe(this, [this](const AdReport& ad) {
    if (ad.network == "NewsFlash" || adPausedMusic_) return;
    adPausedMusic_ = true;
    gameVolume_ = engine().audio().volume();
    engine().audio().setVolume(0);
  });
  onAdDidFailShow.subscribe(this, [this](const AdReport&) { restoreSound(); });
  onAdDidDismiss.subscribe(this, [this](const AdReport&) { restoreSound(); });
}

void AdNetworkManager::OnDestroyed() {
  restoreSound();  // nobody would hear that the advertisement is over
  SingletonBehaviour::OnDestroyed();
}

void AdNetworkManager::restoreSound() {
  if (std::exchange(adPausedMusic_, false)) engine().audio().setVolume(gameVolume_);
}

// --- what the service tells

template <AdNetworkManager::Words words, auto event>
void AdNetworkManager::tellMediation(std::string) {
  Log::info("{}", words.text);
  (this->*event)();
}

template <AdNetworkManager::Words words, auto event, std::size_t fields>
void AdNetworkManager::tellReport(std::string text) {
  Log::info("{}: {}", words.text, text);
  std::vector<std::string> parts = fieldsOf(text);
  if (parts.size() < fields) return;
  parts.resize(fields);
  parts.resize(4);
  (this->*event)({parts[0], parts[1], parts[2], parts[3]});
}

template <AdNetworkManager::Words words, auto event>
void AdNetworkManager::tellPlacement(std::string text) {
  Log::info("{}: {}", words.text, text);
  (this->*event)(text);
}

template <AdNetworkManager::Words words, auto event>
void AdNetworkManager::tellFailure(std::string text) {
  Log::info("{}: {}", words.text, text);
  const std::vector<std::string> parts = fieldsOf(text);
  if (parts.size() >= 2) (this->*event)(parts[0], parts[1]);
}

void AdNetworkManager::adRewarded(std::string text) {
  const std::string placement = fieldsOf(text)[0];
  Log::info("ad was adRewarded: {}", placement);
  onAdReward(placement);
}

void AdNetworkManager::sendReport(std::string text) {
  Log::info("Sending Report");
  const std::vector<std::string> parts = fieldsOf(text, 3);
  if (parts.size() == 3) onSendReport(parts[0], parts[1], parts[2]);
}

}  // namespace quav
