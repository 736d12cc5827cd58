#pragma once

#include <functional>
#include <string>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Label;

struct ConfirmationEventArgs {
  bool confirmed = false;
};

// A question with yes and no. Whatever closes it otherwise is a no.
class ConfirmationScript : public MenuScript {
 public:
  static void describe(TypeBuilder<ConfirmationScript>& type);

  void Init() override;
  void Init(const std::string& text);  // shown as it is: look it up and fill it in before
  void SetText(const std::string& text);
  void SetCallback(std::function<void(bool)> callback) { callback_ = std::move(callback); }

  void Confirm() { answer(true); }
  void Cancel() { answer(false); }
  void AndroidBackPressed() override { Cancel(); }

  void OnFrame() override { stayWhile(ConfirmationSubmitted.hasListeners() || callback_); }

  // Once, when it closes.
  Event<ConfirmationScript&, const ConfirmationEventArgs&> ConfirmationSubmitted;

 protected:
  void Pop() override;

 private:
  void answer(bool confirmed);

  Ref<Label> confirmationText_;
  ConfirmationEventArgs args_;
  std::function<void(bool)> callback_;
};

// Asks the player, in a routine: if (!co_await confirm(text)) co_return;
Routine<bool> confirm(std::string text);
// What the player answers to a question that is open; no when there is none.
Routine<bool> answerOf(Ref<ConfirmationScript> popup);
// The same without one; nothing happens when the owner is gone by then.
Ref<ConfirmationScript> ask(const std::string& text, const Component* owner,
                            std::function<void()> whenConfirmed);

}  // namespace quav
