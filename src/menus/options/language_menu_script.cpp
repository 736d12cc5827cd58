#include "menus/options/language_menu_script.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "localization/vyk_localization.h"

namespace quav {

void LanguageMenuScript::describe(TypeBuilder<LanguageMenuScript>& type) {
  type.base<OptionPageScript>();
  type.operation("Choose", &LanguageMenuScript::Choose);
}

void LanguageMenuScript::Choose(const std::string& code) {
  CloseMenu();
  if (code == VykLocalization::CurrentLanguage()) return;
  chooseLanguage(code);
  GameServerState::Instance().resetState();  // everything is written anew
}

}  // namespace quav
