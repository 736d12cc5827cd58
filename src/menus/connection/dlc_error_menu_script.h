#pragma once

#include <string>

#include "ui/core/menu_script.h"

namespace quav {

class Label;

// The game's content cannot be had. The player tries again, which starts the game anew, or asks for help.
class DLCErrorMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<DLCErrorMenuScript>& type);

  void Init() override;
  void Retry();
  void ContactSupport();
  void AndroidBackPressed() override {}

  Event<DLCErrorMenuScript&, bool> DLCErrorMenuSubmitted;  // once; whether to start anew

 protected:
  void Pop() override;

 private:
  Ref<Label> dlcErrorText_, dlcErrorMessage_;
  bool reset_ = false;
};

}  // namespace quav
