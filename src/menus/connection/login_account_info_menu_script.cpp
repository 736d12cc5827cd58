#include "menus/connection/login_account_info_menu_script.h"

#include "base/text.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "client/saves/save_files.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "localization/vyk_localization.h"
#include "menus/social/player_names.h"
#include "model/player/player_state.h"
#include "services/support_desk.h"

namespace quav {
namespace {

// Hidden when there is nothing to say.
void showLine(Label& label, const char* what, const std::optional<std::string>& value) {
  label.object().setActive(value.has_value());
  label.setText(value ? VykLocalization::getString(what) + " " + *value : "");
}

}  // namespace

void LoginAccountInfoMenuScript::describe(TypeBuilder<LoginAccountInfoMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&LoginAccountInfoMenuScript::subTitle_, &LoginAccountInfoMenuScript::displayName_,
             &LoginAccountInfoMenuScript::level_, &LoginAccountInfoMenuScript::supportCode_>();
  type.operation("ContactSupport", &LoginAccountInfoMenuScript::ContactSupport);
}

void LoginAccountInfoMenuScript::OnStarted() {
  MenuScript::OnStarted();
  subTitle_->setText(VykLocalization::getString("LABEL_ACCOUNT_INFO_NO_ACCOUNT"));
  for (const Ref<Label>& line : {displayName_, level_, supportCode_}) line->object().setActive(false);
  ReliableLoginInfo& known = GameServerState::Instance().local->loginInfo;
  known.loginUpdate.subscribe(
      this, [this](const ReliableLoginInfo& info) { show(info.userGameId, info.displayName, info.level); });
  if (GameServerState::disableServer) return showOwner();
  if (VykAuth::Exists() && !VykAuth::Instance()->IsLoggedIn()) return showLastAccount();
  show(known.userGameId, known.displayName, known.level);
}

// Without a server the game belongs to this device.
void LoginAccountInfoMenuScript::showOwner() {
  const auto& player = GameServerState::Instance().activePlayer;
  if (!player) return;
  show(supportId(), playerName(player->info.displayName), player->info.level);
  subTitle_->setText(VykLocalization::getString("LABEL_ACCOUNT_INFO_OFFLINE"));
}

void LoginAccountInfoMenuScript::showLastAccount() {
  const std::optional<PlayerInfo> last = GameServerState::Instance().saves->loadLastAccountInfo();
  if (!last) return;
  show(last->userGameId, playerName(last->displayName), last->level);
}

void LoginAccountInfoMenuScript::show(const std::string& userGameId, const std::optional<std::string>& name,
                                      std::int32_t level) {
  subTitle_->setText(VykLocalization::getString("LABEL_ACCOUNT_INFO_LAST_ACCOUNT"));
  showLine(*supportCode_, "LABEL_ACCOUNT_INFO_SUPPORT_ID", toUpper(userGameId));
  showLine(*displayName_, "LABEL_ACCOUNT_INFO_DISPLAY_NAME", name);
  showLine(*level_, "LABEL_ACCOUNT_INFO_LEVEL",
           level > 0 ? std::optional(std::to_string(level)) : std::nullopt);
}

void LoginAccountInfoMenuScript::ContactSupport() { showQuestions(); }

}  // namespace quav
