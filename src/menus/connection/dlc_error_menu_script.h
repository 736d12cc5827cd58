#pragma once

#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class Label;

// The game cannot begin, because its content cannot be had, or the account. The player tries again, or begins
// anew, or asks for help.
class DLCErrorMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<DLCErrorMenuScript>& type);

  void Init() override;
  void Retry();
  void ContactSupport();
  void Cancel() { CloseMenu(); }
  void AndroidBackPressed() override {}

  Event<DLCErrorMenuScript&, bool> DLCErrorMenuSubmitted;  // once; whether the player tries it

 protected:
  void Pop() override;

 private:
  Ref<Label> dlcErrorText_, dlcErrorMessage_;
  std::string message_ = "DLC_ERROR_REMOTEBUNDLE_2";
  bool reset_ = false;
};

}  // namespace quav
