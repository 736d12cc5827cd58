#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class Button;
class TextInput;

// A letter to the support. What helps to answer it goes along; where nobody can be reached, all of it is left
// in a folder for the player to send.
class SupportLetterScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<SupportLetterScript>& type);

  void Init() override;
  void Send();
  void OnFrame() override;

 private:
  void keep();
  void finish(const std::string& text);

  Ref<TextInput> letter_;
  Ref<Button> sendButton_;
  bool isSending_ = false;
};

}  // namespace quav
