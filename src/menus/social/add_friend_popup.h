#pragma once

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class TextInput;

// The player types the code that a friend has told.
class AddFriendPopup final : public MenuScript, public PointerListener {
 public:
  static void describe(TypeBuilder<AddFriendPopup>& type);
  void Init() override;
  void SubmitFriendCode();
  void OnClicked(const PointerEvent& event) override;

 private:
  Routine<> add();
  void setWaiting(bool waiting);

  Ref<TextInput> friendCodeInput_;
  Ref<Button> addButton_;
  Ref<Label> myFriendCodeLabel_;
  Ref<SceneObject> loadingSpinner_, blocker_;
};

}  // namespace quav
