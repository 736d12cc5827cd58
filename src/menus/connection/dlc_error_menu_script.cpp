#include "menus/connection/dlc_error_menu_script.h"

#include "base/log.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/content/global_lookup_manager.h"
#include "localization/vyk_localization.h"
#include "services/support_desk.h"

namespace quav {

void DLCErrorMenuScript::describe(TypeBuilder<DLCErrorMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&DLCErrorMenuScript::dlcErrorText_, &DLCErrorMenuScript::dlcErrorMessage_>();
  type.fields<&DLCErrorMenuScript::message_>();
  type.operation("Cancel", &DLCErrorMenuScript::Cancel);
  type.operation("Retry", &DLCErrorMenuScript::Retry);
  type.operation("ContactSupport", &DLCErrorMenuScript::ContactSupport);
}

void DLCErrorMenuScript::Init() {
  using DLCError = GlobalLookupManager::DLCError;
  const DLCError error = GlobalLookupManager::Instance()->error;
  const std::string code =
      error == DLCError::None ? "" : fmt::format("Error Code : {}", static_cast<int>(error));
  Log::info("{} {}", message_, code);
  dlcErrorText_->setText(code);
  dlcErrorMessage_->setText(VykLocalization::getString(message_));
  ScaleToScreen();
  MenuScript::Init();
}

void DLCErrorMenuScript::Retry() {
  reset_ = true;
  CloseMenu();
}

// The choice stays: without one nothing would ever load.
void DLCErrorMenuScript::ContactSupport() { writeToSupport(); }

void DLCErrorMenuScript::Pop() {
  MenuScript::Pop();
  std::exchange(DLCErrorMenuSubmitted, {})(*this, reset_);
}

}  // namespace quav
