#include "menus/mail/mailbox_menu_script.h"

#include <ranges>

#include "commands/mail/mail.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "menus/mail/mail_contents_script.h"
#include "menus/mail/mail_entry_script.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "ui/actions/player_action.h"
#include "ui/choosing/long_list.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

Mailbox& mailbox() { return *GameServerState::Instance().activePlayer->mailbox; }

}  // namespace

void MailboxMenuScript::describe(TypeBuilder<MailboxMenuScript>& type) {
  using Menu = MailboxMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::listPage_, &Menu::loadingSpinner_, &Menu::mailList_, &Menu::mailboxEmpty_,
             &Menu::mailContents_>();
  type.operation("ShowGifts", &MailboxMenuScript::ShowGifts);
}

void MailboxMenuScript::Init() {
  MenuScript::Init();
  ScaleToScreen();
  HudPort::current().Disable();
  mailContents_->BackButtonPressed.subscribe(this, [this] { showList(true); });
  mailContents_->DestroyMail.subscribe(this, &MailboxMenuScript::DestroyMail);
  showList(true);
  mailboxEmpty_->object().setActive(false);
  startRoutine(FetchMail());
}

// Who cannot reach the server reads what this device has.
Routine<> MailboxMenuScript::FetchMail() {
  struct : Tracked {
    bool isThere = false;
  } answer;
  GameServerState& game = GameServerState::Instance();
  game.mailboxUpdated.subscribe(&answer, [&answer] { answer.isThere = true; });
  const bool isAsked = game.tryCommand(game.command<GameMailRefresh>()) == ValidationCode::SUCCESS;
  constexpr double patience = 5;
  const double latest = engine().time() + patience;
  co_await until([&] { return !isAsked || answer.isThere || engine().time() > latest; });
  loadingSpinner_->setActive(false);
  game.mailboxUpdated.subscribe(this, &MailboxMenuScript::DisplayMailList);
  DisplayMailList();
  if (mailbox().containsMailWithID(deepLinkedMail_)) ViewMessage(deepLinkedMail_, true);
}

// The latest letter comes first. Only when one has come or gone does the list begin at its top again.
void MailboxMenuScript::DisplayMailList() {
  std::vector<std::string> ids;
  for (const auto& [id, mail] : std::views::reverse(mailbox().mail())) {
    if (!destroyed_.contains(id)) ids.push_back(id);
  }
  mailboxEmpty_->object().setActive(ids.empty());
  if (std::exchange(listed_, ids) == ids && !ids.empty()) return mailList_->refill();
  mailList_->show(static_cast<int>(ids.size()), [this](SceneObject& row, int index) {
    auto& entry = row.require<MailEntryScript>();
    const std::string& id = listed_[static_cast<std::size_t>(index)];
    if (mailbox().containsMailWithID(id)) entry.Init(mailbox()[id]);
    entry.MessageSelected.unsubscribeAll(this);
    entry.MessageSelected.subscribe(this, &MailboxMenuScript::ViewMessage);
  });
}

void MailboxMenuScript::showList(bool visible) {
  listPage_->setActive(visible);
  mailContents_->object().setActive(!visible);
  if (visible && !loadingSpinner_->activeSelf()) mailList_->refill();
}

void MailboxMenuScript::ViewMessage(std::string mailId, bool viewAttachment) {
  if (!mailbox().containsMailWithID(mailId)) return;
  showList(false);
  updateMailViewed_ |= mailContents_->DisplayMessage(mailId, viewAttachment);
}

void MailboxMenuScript::DestroyMail(std::string mailId) {
  if (!act<GameMailDelete>({}, mailId)) return;
  destroyed_.insert(mailId);
  DisplayMailList();
}

void MailboxMenuScript::AndroidBackPressed() {
  mailContents_->object().activeSelf() && !isClosing() ? showList(true) : MenuScript::AndroidBackPressed();
}

void MailboxMenuScript::Pop() {
  MenuScript::Pop();
  HudPort::current().Enable();
  if (!updateMailViewed_) return;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameMailView>(viewedMailOf(mailbox())));
}

}  // namespace quav
