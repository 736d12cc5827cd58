#pragma once

#include <optional>
#include <string>

#include "engine/scene/component.h"
#include "engine/ui/button.h"
#include "foundation/util/regular_expression.h"

namespace quav {

// Colours a text field by whether its text fits a pattern. It stands beside the field's TextInput and Button.
class InputRegexValidation final : public Component {
 public:
  static void describe(TypeBuilder<InputRegexValidation>& type);
  void OnStarted() override;

 private:
  void validate(std::string text);

  std::string validRegex_ = ".*";
  ButtonColors invalidColor_, initialColor_;
  std::optional<RegularExpression> regex_;
};

}  // namespace quav
