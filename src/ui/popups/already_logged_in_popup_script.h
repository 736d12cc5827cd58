#pragma once

#include "ui/core/menu_script.h"

namespace quav {

// The account plays on another device. The player signs that one out, or tries again once it has gone.
class AlreadyLoggedInPopupScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<AlreadyLoggedInPopupScript>& type);

  void Init() override;
  void KickAccount() { answer(true); }
  void RetryLogin() { answer(false); }
  bool CanHandlePress() const override { return false; }

  Event<bool> OptionSubmission;  // whether to sign the other device out

 private:
  void answer(bool kick);
};

}  // namespace quav
