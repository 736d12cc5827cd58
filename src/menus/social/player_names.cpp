#include "menus/social/player_names.h"

#include "base/text.h"
#include "engine/text/markup.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// Others may have written anything. It ends at twice the length that this game lets a player type.
std::string oneLine(std::string_view text, std::int32_t length) {
  std::string line;
  for (std::int32_t i = 0; i < 2 * length && !text.empty(); ++i) {
    const char32_t letter = takeCharacter(text);
    appendCharacter(line, letter < ' ' ? ' ' : letter);
  }
  return withoutMarkup(line);
}

}  // namespace

std::string playerName(const std::string& displayName, const char* nameless) {
  return displayName.empty() ? Localize_Get(nameless)
                             : oneLine(displayName, GameServerStateBase::maxPlayerNameLength);
}

std::string playerMessage(const std::string& displayMessage) {
  return oneLine(displayMessage, GameServerStateBase::maxPlayerMessageLength);
}

std::string playerLevel(std::int32_t level) {
  return level < tuning().maxPlayerLevel ? std::to_string(level) : Localize_Get("LABEL_MAX_LEVEL");
}

}  // namespace quav
