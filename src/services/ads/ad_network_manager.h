#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <vector>

#include "base/event.h"
#include "client/local/native_ad.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class Ads;

// What the ad service tells of one showing or loading.
struct AdReport {
  std::string placement, network;
  std::string eventName{};       // why it failed, or what was clicked
  std::string additionalData{};  // only of a click
};

// What the ad service tells, as events, and the advertisements and news that the game draws itself. Who wants
// one loaded or shown, or has to report a click on it, asks the service: `ads()`.
class AdNetworkManager : public SingletonBehaviour<AdNetworkManager> {
 public:
  static void describe(TypeBuilder<AdNetworkManager>& type);

  static Ads& ads();  // which tells this one what becomes of it
  // None when the service has none of that name.
  static std::vector<NativeAd> GetNativeAdPlacement(const std::string& placement);

  Event<> onMediationSucceeded, onMediationFailed;
  Event<const AdReport&> onAdDidLoad, onAdDidFailLoad, onAdWillShow, onAdDidShow, onAdDidFailShow,
      onAdDidDismiss, onAdWasClicked;
  Event<const std::string&> onAdReward;                                            // placement
  Event<const std::string&, const std::string&, const std::string&> onSendReport;  // event, key, data

  // --- news: their text comes first, and their pictures one by one
  Event<const std::string&> onNewsFlashJsonDataDownloaded, onNewsFlashImageDataDownloaded,
      onNewsFlashImageDataDownloadComplete;  // placement
  Event<const std::string&, const std::string&> onNewsFlashJsonDataFailed,
      onNewsFlashImageDataFailed;  // and why

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // How the log calls something.
  template <std::size_t length>
  struct Words {
    constexpr Words(const char (&words)[length]) { std::copy_n(words, length, text); }
    char text[length];
  };
  // What the service calls by name. A text that lacks a field is dropped.
  template <Words words, auto event, std::size_t fields>
  void tellReport(std::string text);
  template <Words words, auto event>
  void tellPlacement(std::string text);
  template <Words words, auto event>
  void tellFailure(std::string text);
  template <Words words, auto event>
  void tellMediation(std::string text);
  void adRewarded(std::string text);
  void sendReport(std::string text);

  void restoreSound();

  float gameVolume_ = 1;
  bool adPausedMusic_ = false;
};

}  // namespace quav
