#include "menus/options/email_bind_script.h"

#include <utility>

#include "client/sign_in/vyk_auth.h"
#include "engine/scene/template.h"
#include "engine/text/text_input.h"
#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

bool looksLikeAddress(const std::string& text) {
  const std::size_t at = text.find('@');
  return at != text.npos && at > 0 && at + 1 < text.size() && text.find_first_of("@ ", at + 1) == text.npos;
}

}  // namespace

// --- EmailBindScript

void EmailBindScript::describe(TypeBuilder<EmailBindScript>& type) {
  type.base<OptionPageScript>();
  type.needs<&EmailBindScript::address_, &EmailBindScript::sendButton_>();
  type.operation("Send", &EmailBindScript::Send);
  type.operation("bindAccount", &EmailBindScript::bindAccount);
}

void EmailBindScript::OnStarted() {
  OptionPageScript::OnStarted();
  sendButton_->setUsable(false, Change::atOnce);
  address_->changed.subscribe(
      this, [this](const std::string& typed) { sendButton_->setUsable(looksLikeAddress(typed)); });
  AuthClientPlugin& login = *VykAuth::Instance()->Plugin;
  login.OnBindSuccess.subscribe(
      this, [this](const auto&, const auto&, const std::string& loginType) { bound(loginType); });
  login.OnBindCancelled.subscribe(this,
                                  [] { UIManager::Instance()->DisplayNotification("ACCOUNT_NOT_BOUND"); });
}

void EmailBindScript::Send() { VykAuth::Instance()->bind(address_->value()); }
void EmailBindScript::bindAccount() { VykAuth::Instance()->bind(); }

void EmailBindScript::bound(const std::string& loginType) {
  const auto manager = UIManager::Instance();
  if (loginType != "email") {
    CloseMenu();
    return void(manager->DisplayNotification("ACCOUNT_BOUND"));
  }
  auto* letter = manager->PushMenu<EmailResendNotificationScript>("menu_popup_email_resend",
                                                                  manager->frontPopupRoot.get());
  if (!letter) return;
  letter->Init(VykLocalization::getString("ACCOUNT_EMAIL_SENT", {{"{ADDRESS}", address_->value()}}));
  letter->OnResend.subscribe(this, [this](auto&) { sendsAgain_ = true; });
  letter->NotificationDismissed.subscribe(
      this, [this](auto&) { std::exchange(sendsAgain_, false) ? Send() : CloseMenu(); });
}

// --- EmailResendNotificationScript

void EmailResendNotificationScript::describe(TypeBuilder<EmailResendNotificationScript>& type) {
  type.base<NotificationScript>();
  type.operation("Resend", &EmailResendNotificationScript::Resend);
}

void EmailResendNotificationScript::Resend() {
  if (isClosing()) return;
  OnResend(*this);
  PopNotification();
}

}  // namespace quav
