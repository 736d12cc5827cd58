#include "menus/start/island_load_resume_ads.h"

#include "base/clock.h"
#include "base/log.h"
#include "engine/engine.h"
#include "menus/purchases/iap_handler.h"
#include "menus/start/game_start_load_screen.h"
#include "services/ads/ad_support.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

constexpr const char* launch = "on_launch";
constexpr const char* news = "news_on_launch";  // when there is no other
constexpr std::int64_t longAbsence = 450'000;

}  // namespace

void IslandLoadResumeAds::OnCreated() {
  GameStartLoadScreen::onIslandLoadComplete().subscribe(this, &IslandLoadResumeAds::tryToShow);
}

void IslandLoadResumeAds::tryToShow() {
  if (std::exchange(isShowingAd_, true)) return;
  AdSupport::Instance()->show(
      launch,
      [this](AdSupport::Ending ending) {
        if (ending != AdSupport::Ending::notShown) return void(isShowingAd_ = false);
        AdSupport::Instance()->show(news, [this](auto) { isShowingAd_ = false; }, false);
      },
      false);
}

bool IslandLoadResumeAds::maySeeAnother() const {
  return AdSupport::Instance()->GetFrequencyExpiryTime(news) < engine().clock().calendarMillis();
}

// An advertisement takes the focus too.
void IslandLoadResumeAds::OnAppFocused(bool focused) {
  if (isShowingAd_) return;
  const std::int64_t now = engine().clock().calendarMillis();
  if (!focused) return void(focusExitTime_ = now);
  const auto left = std::exchange(focusExitTime_, {});
  if (!left || now - *left < longAbsence) return;
  const auto* store = dynamic_cast<const IAPHandler*>(&StorePort::current());  // none before the game begins
  if (!store) return;
  if (store->purchaseLock()) return Log::info("IslandLoadResumeAds: purchaselock");
  const auto menus = UIManager::Instance();
  if (menus && std::exchange(menus->blockAdsOnFocus, false))
    return Log::info("IslandLoadResumeAds: UIManager blockAdsOnResume");
  if (!maySeeAnother()) return;
  AdSupport::Instance()->preloadAnew();
  tryToShow();
}

}  // namespace quav
