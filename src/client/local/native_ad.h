#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/json_keys.h"

namespace quav {

// Something that the ad service offers and the game draws itself: an advertisement, or an entry of the news.
struct NativeAd {
  void jsonKeys(JsonKeys& json) {
    json.key("id", id);
    json.key("main_path", mainImagePath);
    json.key("icon_path", iconImagePath);
    json.key("title", title);
    json.key("description", description);
    json.key("action", action);
    json.key("placement", placementName);
  }

  std::int32_t id = 0;                       // reports name it by this and the placement
  std::string mainImagePath, iconImagePath;  // files on this device
  std::string title, description;
  std::string action;  // what the button says
  std::string placementName;
};

}  // namespace quav
