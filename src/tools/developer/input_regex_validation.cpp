#include "tools/developer/input_regex_validation.h"

#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/text/text_input.h"

namespace quav {

void InputRegexValidation::describe(TypeBuilder<InputRegexValidation>& type) {
  type.base<Component>();
  type.fields<&InputRegexValidation::validRegex_, &InputRegexValidation::invalidColor_>();
}

void InputRegexValidation::OnStarted() {
  regex_.emplace(validRegex_);
  auto* input = object().get<TextInput>();
  auto* button = object().get<Button>();
  if (!input || !button) return;
  initialColor_ = button->colors();
  validate(input->value());
  input->changed.subscribe(this, &InputRegexValidation::validate);
}

void InputRegexValidation::validate(std::string text) {
  const bool isValid = regex_->in(text) == RegularExpression::Found::yes;
  object().require<Button>().setColors(isValid ? initialColor_ : invalidColor_);
}

}  // namespace quav
