#include "services/support_desk.h"

#include "base/enum_names.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "client/server/server_session.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "engine/platform/support.h"
#include "engine/ui/layout/layout.h"
#include "model/player/player_state.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

constexpr int oldestChild = 12;

// The service, knowing who asks.
Support& support() {
  Support& support = Engine::current().platform().support();
  const std::string& account = GameServerState::Instance().session->loginInformation.userGameId;
  account.empty() ? support.logout() : support.login(account);
  return support;
}

// What goes to its pages about whoever opens them.
Support::Details detailsOfPlayer() {
  JsonObjectBuilder fields;
  const auto add = [&](const char* name, const char* type, const std::string& value) {
    fields.add(name, JsonObjectBuilder().add("type", type).add("value", value));
  };
  if (const auto& player = GameServerState::Instance().activePlayer) {
    add("support_id", "singleline", player->info.userId);
    add("display_name", "singleline", player->info.displayName);
    add("account_level", "number", std::to_string(player->info.level));
  }
  const auto account = VykAuth::Exists() ? VykAuth::Instance() : Ref<VykAuth>();
  if (account && account->IsLoggedIn()) add("login_method", "singleline", nameOf(account->Type));
  add("platform", "singleline", Engine::current().platform().device().type);

  Support::Details details{{"customIssueFields", fields.build().ToString()}};
  const auto last = account ? account->Plugin->LastLogin() : std::nullopt;
  if (last && last->consentAge <= oldestChild) details["fullPrivacy"] = "true";
  return details;
}

// The load screen has few menus, under names of their own.
MenuScript* open(const char* menuName, const char* earlyName) {
  const auto menus = UIManager::Instance();
  return menus ? openMenu(menus->HasMenu(menuName) ? menuName : earlyName, menus->frontPopupRoot.get())
               : nullptr;
}

}  // namespace

std::string supportId() { return toUpper(GameServerState::Instance().session->userGameID()); }

void showQuestions() {
  support().showQuestions(detailsOfPlayer());
  open("menu_faq", "menu_login_faq");
}

void showQuestion(int number) {
  support().showQuestion(std::to_string(number), detailsOfPlayer());
  const MenuScript* menu = open("menu_faq", "menu_login_faq");
  auto* list = menu ? menu->object().getInChildren<Layout>() : nullptr;
  if (!list || number < 1 || number > std::ssize(list->object().children())) return;
  for (SceneObject* row : list->object().children()) row->setActive(--number == 0);
  list->reposition();
}

void writeToSupport() {
  support().showConversation(detailsOfPlayer());
  open("menu_support_letter", "menu_login_support_letter");
}

}  // namespace quav
