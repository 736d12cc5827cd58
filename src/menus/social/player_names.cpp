#include "menus/social/player_names.h"

#include "engine/text/markup.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/player_state_static.h"
#include "model/rules/roles.h"

namespace quav {

std::string playerName(const std::string& displayName, const char* nameless) {
  return displayName.empty() ? Localize_Get(nameless) : withoutMarkup(displayName);
}

std::string playerLevel(std::int32_t level) {
  return level < tuning().maxPlayerLevel ? std::to_string(level) : Localize_Get("LABEL_MAX_LEVEL");
}

}  // namespace quav
