#include "menus/options/support_menu_script.h"

#include "client/game_server_state.h"
#include "commands/account/sessions.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/device/client_version.h"
#include "localization/vyk_localization.h"
#include "menus/options/confirm_id_script.h"
#include "menus/options/options_menu_script.h"
#include "menus/social/player_names.h"
#include "model/player/player_state.h"
#include "services/support_desk.h"
#include "ui/core/ui_manager.h"

namespace quav {

void SupportMenuScript::describe(TypeBuilder<SupportMenuScript>& type) {
  type.base<OptionPageScript>();
  type.needs<&SupportMenuScript::displayName_, &SupportMenuScript::vykId_, &SupportMenuScript::clientVersion_,
             &SupportMenuScript::contentVersion_>();
  type.operation("CopyId", &SupportMenuScript::CopyId);
  type.operation("ViewFAQ", &SupportMenuScript::ViewFAQ);
  type.operation("ContactSupport", &SupportMenuScript::ContactSupport);
  type.operation("DeleteAccout", &SupportMenuScript::DeleteAccout);
}

void SupportMenuScript::OnStarted() {
  OptionPageScript::OnStarted();
  const GameServerState& game = GameServerState::Instance();
  const auto show = [](const Ref<Label>& label, const char* what, const std::string& value) {
    label->setText(VykLocalization::getString(what) + " " + value);
  };
  show(displayName_, "SUPPORT_DISPLAY_NAME", playerName(game.activePlayer->info.displayName));
  show(vykId_, "SUPPORT_SUPPORT_ID", supportId());
  show(clientVersion_, "SUPPORT_CLIENT_VERSION", ClientVersion::GetClientVersionString());
  show(contentVersion_, "SUPPORT_CONTENT_VERSION", std::to_string(game.getStaticDataVersion()));
}

void SupportMenuScript::CopyId() { engine().input().copyText(supportId()); }
void SupportMenuScript::ViewFAQ() { showQuestions(); }
void SupportMenuScript::ContactSupport() { writeToSupport(); }
void SupportMenuScript::DeleteAccout() { startRoutine(deleteAccount()); }

Routine<> SupportMenuScript::deleteAccount() {
  if (!co_await confirm(VykLocalization::getString("DELETE_ACCOUNT_PROMPT"))) co_return;
  const auto menus = UIManager::Instance();
  auto* proof = menus->PushMenu<ConfirmIDScript>("menu_popup_confirm_id", menus->frontPopupRoot.get());
  if (!proof) co_return;
  proof->Init(VykLocalization::getString("DELETE_ACCOUNT_PROMPT_CONFIRM"), supportId());
  if (!co_await answerOf(*proof)) co_return;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<AccountDelete>());
  signOut();
}

}  // namespace quav
