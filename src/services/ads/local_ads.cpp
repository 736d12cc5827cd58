#include "services/ads/local_ads.h"

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/plain_assets.h"
#include "engine/engine.h"
#include "engine/graphics/sprite.h"
#include "engine/platform/ads.h"
#include "engine/platform/platform.h"
#include "engine/scene/routine.h"
#include "engine/ui/sprite_widget.h"
#include "json/json_builders.h"
#include "localization/vyk_localization.h"
#include "services/ads/ad_network_manager.h"
#include "services/ads/film_screen.h"
#include "services/ads/news_page.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

// As a server sends them: in the player's language, each with a number.
std::string inPlayersLanguage(const std::string& placement, const JsonArray& ads) {
  JsonArrayBuilder list;
  std::int32_t id = 0;
  for (const JsonObject& ad : ads.objects()) {
    const auto text = [&ad](const char* key) {
      return VykLocalization::getString(ad.getString(key).value_or(""));
    };
    list.add(JsonObjectBuilder()
                 .add("id", ++id)
                 .add("placement", placement)
                 .add("title", text("title"))
                 .add("description", text("description"))
                 .add("action", text("action"))
                 .add("link", text("link"))
                 .add("icon_path", ad.getString("picture"))
                 .add("main_path", ad.getString("picture")));
  }
  return JsonObjectBuilder().add("placement_name", placement).add("ad_list", list).build().ToString();
}

Routine<> showFile(Ref<SpriteWidget> widget, std::string path) {
  const auto picture = co_await widget->engine().assets().loadPicture("file://" + path);
  if (!picture) co_return;
  Log::info("Image downloaded: file://{}", path);
  if (widget) widget->setSprite(std::make_shared<Sprite>(picture));
}

}  // namespace

void offerLocalAds(AdNetworkManager& service) {
  Engine& engine = service.engine();
  const auto listed = engine.assets().find<DataAsset>("ads/placements");
  if (!listed) return;
  const JsonObject placements(listed->value());
  for (const std::string& name : placements.keySet()) {
    const JsonObject placement = placements.getJsonObject(name);
    Ads::Placement offered;
    offered.seconds = placement.getJsonNumber("seconds").doubleValue();
    offered.pause = placement.getJsonNumber("pause").doubleValue();
    if (placement.containsKey("ads"))
      offered.nativeAds = inPlayersLanguage(name, placement.getJsonArray("ads"));
    engine.platform().ads().offer(name, std::move(offered));
  }
  service.onAdDidShow.subscribe(&service, FilmScreen::show);
  engine.platform().ads().newsPage = NewsPage::show;
}

void showAdPicture(SpriteWidget& widget, const std::string& path) {
  if (path.starts_with('/')) {
    widget.startRoutine(showFile(widget, path));
  } else if (!path.empty()) {
    showPicture(widget, SpriteRef(path));
  }
}

}  // namespace quav
