#include "menus/market/newspaper_menu_script.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/platform/ads.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/drag_scroll.h"
#include "menus/market/market_buy_confirmation_script.h"
#include "menus/market/market_roads.h"
#include "menus/market/market_tile.h"
#include "menus/market/newspaper_entry_native_ad.h"
#include "model/rules/market/news_paper.h"
#include "services/ads/ad_network_manager.h"
#include "ui/choosing/paged_list.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

constexpr std::size_t itemsOnPage = 9, itemsBesideAd = 6;
constexpr const char* adPlacement = "native_market";

LocalAdData& keptAd() { return GameServerState::Instance().local->localAdData; }

}  // namespace

void NewspaperMenuScript::describe(TypeBuilder<NewspaperMenuScript>& type) {
  using Menu = NewspaperMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::pages_, &Menu::loadingWidget_, &Menu::newspaperUnavailableMessage_,
             &Menu::newspaperPageTemplate_, &Menu::newspaperEntryTemplate_, &Menu::nativeAdTemplate_>();
}

void NewspaperMenuScript::Init() {
  MenuScript::Init();
  HudPort::current().Disable();
  newspaperUnavailableMessage_->setActive(false);
  startRoutine(UpdateNewspaper());
}

Routine<> NewspaperMenuScript::UpdateNewspaper() {
  loadingWidget_->setActive(true);
  co_await loadAds();
  newspaper_ = co_await latestPaper();
  co_await populate();
  loadingWidget_->setActive(false);
}

Routine<> NewspaperMenuScript::populate() {
  const auto shown = newspaper_ ? offersTo(*newspaper_) : std::vector<PaperListing*>();
  const std::vector<NativeAd> ads = nativeAds();
  newspaperUnavailableMessage_->setActive(shown.empty());
  WorkBudget budget;
  std::size_t page = 0;
  for (std::size_t next = 0; next < shown.size(); ++page) {
    SceneObject& object = pages_->add(*newspaperPageTemplate_);
    auto& grid = *object.getInChildren<Layout>();
    const bool hasAd = page < ads.size() && shown.size() - next >= 3;
    const std::size_t end = std::min(shown.size(), next + (hasAd ? itemsBesideAd : itemsOnPage));
    for (; next < end; ++next) {
      PaperListing& offer = *shown[next];
      auto& tile = newspaperEntryTemplate_->copy(scene(), &grid.object()).require<MarketTile>();
      tile.Show(offer.listing);
      if (offer.status == ListingStatus::SOLD) tile.SetSold();
      tile.object().require<Button>().clicked.subscribe(
          this, [this, &tile, &offer] { ShowConfirmation(tile, offer); });
      co_await budget;
    }
    grid.reposition();
    if (hasAd) {
      nativeAdTemplate_->copy(scene(), &object).require<NewspaperEntryNativeAd>().Init(ads[page]);
      if (!keptAd().nativeAd()) AdNetworkManager::ads().reportImpression(adPlacement, ads[page].id);
      keptAd().CacheNativeAd(ads[page], GameServerState::Instance().getTime());
    }
  }
}

void NewspaperMenuScript::ShowConfirmation(MarketTile& tile, PaperListing& offer) {
  if (isClosing()) return;
  auto* popup = MarketBuyConfirmationScript::Push();
  if (!popup) return;
  popup->Gone.subscribe(&tile, [&tile, &offer, paper = newspaper_](bool) {
    offer.status = ListingStatus::SOLD;
    tile.SetSold();
  });
  popup->VisitUserMarket.subscribe(this, [this, offer] { visitSeller(*this, offer); });
  popup->tile = tile.object();
  popup->Init(offer);
}

// --- advertisements

// One stays for a quarter of an hour before there is another.
Routine<> NewspaperMenuScript::loadAds() {
  const ServerTime now = GameServerState::Instance().getTime();
  const auto manager = AdNetworkManager::Instance();
  if (!manager || !keptAd().LoadNewNativePlacement(now) || !AdNetworkManager::ads().has(adPlacement))
    co_return;
  keptAd().ClearNativeAd(now);
  struct : Tracked {
    bool isThere = false;
  } answer;
  manager->onAdDidLoad.subscribe(&answer, [&](const AdReport& report) {
    if (report.placement == adPlacement) answer.isThere = adsLoaded_ = true;
  });
  manager->onAdDidFailLoad.subscribe(&answer, [&](const AdReport& report) {
    if (report.placement == adPlacement) answer.isThere = true;
  });
  AdNetworkManager::ads().load(adPlacement);
  const double latest = engine().time() + 5;
  co_await until([&] { return answer.isThere || engine().time() > latest; });
}

std::vector<NativeAd> NewspaperMenuScript::nativeAds() const {
  if (const auto& kept = keptAd().nativeAd()) return {*kept};
  return adsLoaded_ ? AdNetworkManager::GetNativeAdPlacement(adPlacement) : std::vector<NativeAd>();
}

// --- leaving

void NewspaperMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
}

}  // namespace quav
