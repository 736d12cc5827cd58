#include "services/ads/newsflash_manager.h"

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/platform/ads.h"
#include "localization/vyk_localization.h"
#include "services/ads/ad_network_manager.h"

namespace quav {
namespace {

constexpr const char* newsList = "news_list";
constexpr const char* socialLinks = "social_links";

void request(const char* placement) {
  AdNetworkManager::ads().loadNews(placement,
                                   "game=quav2&platform=android&lang=" + VykLocalization::CurrentLanguage());
}

}  // namespace

const char* NewsflashManager::placementOf(const BulletinList& list) {
  return list.type == BulletinListType::LIST_TYPE_NEWS ? newsList : socialLinks;
}

void NewsflashManager::OnCreated() {
  const auto service = AdNetworkManager::Instance();
  service->onNewsFlashImageDataDownloadComplete.subscribe(this, &NewsflashManager::receive);
  const auto give = [this](const std::string& placement, const std::string&) { receive(placement); };
  service->onNewsFlashJsonDataFailed.subscribe(this, give);
  service->onNewsFlashImageDataFailed.subscribe(this, give);
}

void NewsflashManager::LoadNewsflash() {
  isRequested_ = isLoading_ = true;
  request(newsList);
}

void NewsflashManager::receive(const std::string& placement) {
  GameServerState& game = GameServerState::Instance();
  for (BulletinList* list : {&game.local->bulletinNews, &game.local->socialLinks}) {
    if (placement != placementOf(*list)) continue;
    const bool isLast = placement == socialLinks;
    if (isLast) isLoading_ = false;
    list->fill(AdNetworkManager::GetNativeAdPlacement(placement));
    game.BulletinUpdated();
    if (!isLast) request(socialLinks);
  }
}

}  // namespace quav
