#include "services/ads/news_page.h"

#include "client/local/native_ad.h"
#include "engine/engine.h"
#include "engine/platform/ads.h"
#include "engine/platform/links.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene_object.h"
#include "engine/text/label.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "json/json_serializer.h"
#include "model/ports/interface_port.h"
#include "services/ads/ad_network_manager.h"
#include "services/ads/local_ads.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

bool isWebPage(const std::string& link) {
  return link.starts_with("https://") || link.starts_with("http://");
}

}  // namespace

void NewsPage::describe(TypeBuilder<NewsPage>& type) {
  type.base<MenuScript>();
  type.needs<&NewsPage::headline_, &NewsPage::newsText_, &NewsPage::linkLabel_, &NewsPage::address_,
             &NewsPage::picture_, &NewsPage::scrollView_, &NewsPage::linkButton_>();
  type.operation("FollowLink", &NewsPage::FollowLink);
}

void NewsPage::show(const std::string& placement, int id) {
  const auto menus = UIManager::Instance();
  const JsonObject news(JsonSerializer::Decode(AdNetworkManager::ads().nativeAds(placement)));
  const JsonArray list = news.getJsonArray("ad_list");
  for (const JsonObject& entry : list.objects()) {
    if (entry.getInt("id") != id || !menus) continue;
    auto* page = menus->PushMenu<NewsPage>("menu_news_page", menus->frontPopupRoot.get());
    if (!page) return;
    page->Init();
    const auto ad = fromJson<NativeAd>(entry);
    page->headline_->setText(ad.title);
    page->newsText_->setText(ad.description);
    page->scrollView_->resetPosition();
    showAdPicture(*page->picture_, ad.mainImagePath);
    const std::string link = entry.getString("link").value_or("");
    if (isWebPage(link)) page->link_ = link;
    page->linkButton_->setActive(!page->link_.empty());
    page->linkLabel_->setText(ad.action);
    page->address_->setText(page->link_);  // so that the player knows where they go
    return;
  }
}

void NewsPage::FollowLink() {
  if (!engine().platform().links().open(link_)) {
    InterfacePort::current().DisplayNotification("LINK_NOT_OPENED");
  }
}

}  // namespace quav
