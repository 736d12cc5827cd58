#include "client/sign_in/native_ui_manager.h"

#include "engine/platform/dialogs.h"
#include "engine/platform/platform.h"

namespace quav {

void NativeUIManager::ShowInputField(const std::string& msg, const std::string& confirmMsg,
                                     const std::string& closeMsg) {
  engine().platform().dialogs().askText(msg, confirmMsg, closeMsg, this,
                                        [this](const std::optional<std::string>& text) {
                                          if (text)
                                            onNativeInputFieldConfirm(*text);
                                          else
                                            onNativeInputFieldCancel();
                                        });
}

}  // namespace quav
