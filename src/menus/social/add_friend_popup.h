#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class Friend;
class TextInput;

// The player types the code that a friend has told.
class AddFriendPopup final : public MenuScript, public PointerListener {
 public:
  static void describe(TypeBuilder<AddFriendPopup>& type);
  void Init() override;
  void SubmitFriendCode();
  void OnClicked(const PointerEvent& event) override;

 private:
  void answered(const std::shared_ptr<Friend>& added);
  void setWaiting(bool waiting);
  Routine<> loseHeart();

  RoutineHandle patience_;
  std::int32_t earlierAnswers_ = 0;  // to other codes, which are still to come
  Ref<TextInput> friendCodeInput_;
  Ref<Button> addButton_;
  Ref<Label> myFriendCodeLabel_;
  Ref<SceneObject> loadingSpinner_, blocker_;
};

}  // namespace quav
