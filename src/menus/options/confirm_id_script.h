#pragma once

#include <string>

#include "ui/popups/confirmation_script.h"

namespace quav {

class Button;
class TextInput;

// A question that can only be answered with yes by typing what is shown.
class ConfirmIDScript final : public ConfirmationScript {
 public:
  static void describe(TypeBuilder<ConfirmIDScript>& type);
  using ConfirmationScript::Init;
  void Init(const std::string& message, const std::string& id);

 private:
  Ref<Label> idLabel_;
  Ref<TextInput> userConfirmInput_;
  Ref<Button> yesBtn_;
};

}  // namespace quav
