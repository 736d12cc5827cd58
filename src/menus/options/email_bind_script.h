#pragma once

#include <string>

#include "menus/options/option_page_script.h"
#include "ui/popups/notification_script.h"

namespace quav {

class Button;
class TextInput;

// Binds the account to an e-mail address or to another login, so that the player finds it again on the next
// device. The sign-in does it; this asks for the address and tells what came of it.
class EmailBindScript final : public OptionPageScript {
 public:
  static void describe(TypeBuilder<EmailBindScript>& type);
  void OnStarted() override;

  void Send();         // to the address that stands there
  void bindAccount();  // the player chooses how

 private:
  void bound(const std::string& loginType);

  Ref<TextInput> address_;
  Ref<Button> sendButton_;
  bool sendsAgain_ = false;
};

// Tells that a letter is on its way, and offers another one.
class EmailResendNotificationScript final : public NotificationScript {
 public:
  static void describe(TypeBuilder<EmailResendNotificationScript>& type);

  void Resend();
  Event<NotificationScript&> OnResend;  // before it is dismissed
};

}  // namespace quav
