#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Label;

// A line that the player can write. It takes what is typed while it has the pointer's focus, so that a touch
// on it begins and a touch elsewhere ends the writing. A Button beside it gives its field a colour for each
// state.
class TextInput : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<TextInput>& type);

  const std::string& value() const { return value_; }
  void setValue(std::string value);  // as much of it as the limit allows
  // Shown while there is no value.
  const std::string& defaultText() const { return defaultText_; }
  void setDefaultText(std::string text);
  // The most UTF-16 units that the value may have; 0 is no limit.
  int characterLimit() const { return characterLimit_; }
  void setCharacterLimit(int limit);
  Label* label() const { return label_.get(); }
  void setLabel(Ref<Label> label);

  bool hasFocus() const { return focused_; }
  void focus();
  void dropFocus();
  // What the enter key does: drops the focus and tells.
  void submit();

  // With the value; `changed` whoever changed it.
  Event<std::string> changed;
  Event<std::string> submitted;
  Event<std::string> written;  // however the writing has ended, while the line is still there

  void OnStarted() override { show(); }
  void OnFrame() override;
  void OnDeactivated() override;
  void OnFocused(bool focused) override;
  void OnTyped(const InputEvent& event) override;

 private:
  void type(const std::string& text);
  void erase(int character);
  void replace(int from, int to, const std::u16string& added);  // what stands between two UTF-16 units
  void show();

  std::string value_, defaultText_;
  int characterLimit_ = 0;
  Ref<Label> label_;
  bool focused_ = false;
  int caret_ = 0;  // before that character
};

}  // namespace quav
