#pragma once

#include <string>

#include "base/event.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

// Asks the player for a text in the device's own window. Answers come in a later frame.
class NativeUIManager : public SingletonBehaviour<NativeUIManager> {
 public:
  static void describe(TypeBuilder<NativeUIManager>& type) { type.base<Component>(); }

  void ShowInputField(const std::string& msg, const std::string& confirmMsg, const std::string& closeMsg);

  Event<const std::string&> onNativeInputFieldConfirm;
  Event<> onNativeInputFieldCancel;
};

}  // namespace quav
