#include "engine/platform/ads.h"

#include "base/log.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"
#include "services/ads/ad_network_manager.h"
#include "services/ads/ad_support.h"
#include "services/metrics_bridge.h"

namespace quav {
namespace {

struct AdNetworkTest : testing::Test {
  AdNetworkTest() {
    const auto note = [this](const char* what) {
      return [this, what](const AdReport& ad) {
        told += fmt::format("{} {} {}{}|", what, ad.placement, ad.eventName, ad.additionalData);
      };
    };
    service->onAdDidLoad.subscribe(&*service, note("load"));
    service->onAdDidFailShow.subscribe(&*service, note("fail"));
    service->onAdWasClicked.subscribe(&*service, note("click"));
    service->onAdReward.subscribe(&*service, [this](const std::string& ad) { told += "reward " + ad + "|"; });
    service->onSendReport.subscribe(&*service, [this](const auto& event, const auto& key, const auto& data) {
      told += event + " " + key + " " + data + "|";
    });
  }
  void tell(const std::string& message, const std::string& text) { service->object().send(message, text); }

  std::string told;
  Engine engine;
  const Ref<AdNetworkManager> service = AdNetworkManager::Instance();
};

TEST_F(AdNetworkTest, CutsWhatTheServiceTellsIntoFields) {
  std::string log;
  const Tracked reader;
  Log::onLog().subscribe(&reader, [&](const LogRecord& line) { log += line.text + "|"; });
  for (const auto& [message, text] : {std::pair{"adDidLoad", "video&Local"},
                                      {"adDidLoad", "video"},
                                      {"adDidFailShow", "video&Local&none left"},
                                      {"adWasClicked", "video&Local&why&data"},
                                      {"adRewarded", "video&more"},
                                      {"sendReport", "shown&place&a&b"},
                                      {"sendReport", "shown&place"}}) {
    tell(message, text);
  }
  EXPECT_EQ(told, "load video |fail video none left|click video whydata|reward video|shown place a&b|");
  EXPECT_EQ(log,
            "ad did load: video&Local|ad did load: video|ad did fail: video&Local&none left|"
            "ad was clicked: video&Local&why&data|ad was adRewarded: video|Sending Report|Sending Report|");
}

TEST_F(AdNetworkTest, SilencesTheGameForAllButNews) {
  Audio& audio = engine.audio();
  audio.setVolume(0.5f);
  tell("adDidShow", "news_list&NewsFlash");
  EXPECT_EQ(audio.volume(), 0.5f);
  tell("adDidShow", "video&Local");
  tell("adDidShow", "video&Local");  // told twice, the volume before is not forgotten
  EXPECT_EQ(audio.volume(), 0);
  tell("adDidDismiss", "video&Local");
  EXPECT_EQ(audio.volume(), 0.5f);
  audio.setVolume(1);
  tell("adDidDismiss", "video&Local");
  EXPECT_EQ(audio.volume(), 1);
}

TEST_F(AdNetworkTest, ReadsTheAdsThatTheGameDraws) {
  const auto count = [&](const char* json) {
    engine.platform().ads().offer("market", {.nativeAds = json});
    return AdNetworkManager::GetNativeAdPlacement("market").size();
  };
  EXPECT_TRUE(AdNetworkManager::GetNativeAdPlacement("nowhere").empty());
  for (const char* none : {"", "[1]", "{}", R"({"ad_list": []})", R"({"ad_list": [3]})"}) {
    EXPECT_EQ(count(none), 0u) << none;
  }
  EXPECT_EQ(count(R"({"placement_name": "market", "ad_list": [{"id": "7", "title": "Hats"}, {}]})"), 2u);
  const NativeAd ad = AdNetworkManager::GetNativeAdPlacement("market")[0];
  EXPECT_EQ(ad.id, 7);
  EXPECT_EQ(ad.title, "Hats");
}

// Whatever the service does, whoever waits for the end of a film hears of it once.
TEST_F(AdNetworkTest, EveryFilmEnds) {
  using enum AdSupport::Ending;
  Ads& ads = engine.platform().ads();
  std::vector<AdSupport::Ending> endings;
  const auto show = [&](const char* placement) {
    AdSupport::Instance()->show(placement, [&](AdSupport::Ending ending) { endings.push_back(ending); });
    for (int i = 0; i < 20; ++i) engine.frame(1);
  };
  ads.offer("film", {.seconds = 3});
  show("film");
  ads.showings.next(Ads::End::dismissed);
  show("film");
  ads.showings.next(Ads::End::failed);
  show("film");
  ads.showings.next(Ads::End::rewarded, {.times = 0});  // never heard of again
  show("film");
  show("nothing");
  EXPECT_EQ(endings, (std::vector{earned, closed, notShown, notShown, notShown}));
  // Three without a reward: this network tells of none.
  for (int i = 0; i < 2; ++i) {
    ads.showings.next(Ads::End::dismissed);
    show("film");
  }
  EXPECT_EQ(endings.at(5), closed);
  EXPECT_EQ(endings.at(6), earned);

  ads.offer("film", {.parameters = {{"end_frequency_ms", "5000000000"},
                                    {"end_capping_ms", "6000000000"},
                                    {"impression_cap", "3"},
                                    {"impression_count", "two"}}});
  const auto support = AdSupport::Instance();
  EXPECT_EQ(support->GetFrequencyExpiryTime("film"), 5'000'000'000);
  EXPECT_EQ(support->GetCappingExpiryTime("film"), 6'000'000'000);
  EXPECT_EQ(support->GetCappingLimit("film"), 3);
  EXPECT_EQ(support->GetCappingViews("film"), 0);

  MetricsBridge::Init("live");
  show("news");
  show("speed_up_video");
  ASSERT_EQ(engine.platform().metrics().entries().size(), 1u);
  EXPECT_EQ(engine.platform().metrics().entries().front().name, "watch_rewarded_ad");
}

}  // namespace
}  // namespace quav
