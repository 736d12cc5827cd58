#include "ui/popups/confirmation_script.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "ui/core/ui_manager.h"

namespace quav {

void ConfirmationScript::describe(TypeBuilder<ConfirmationScript>& type) {
  type.base<MenuScript>();
  type.needs<&ConfirmationScript::confirmationText_>();
  type.operation("Confirm", &ConfirmationScript::Confirm);
  type.operation("Cancel", &ConfirmationScript::Cancel);
}

void ConfirmationScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  args_ = {};
}

void ConfirmationScript::Init(const std::string& text) {
  Init();
  SetText(text);
}

void ConfirmationScript::SetText(const std::string& text) { confirmationText_->setText(text); }

void ConfirmationScript::answer(bool confirmed) {
  if (isClosing()) return;
  args_.confirmed = confirmed;
  GameServerState::Instance().SendMetricEvent("buy_missing_dismiss", {{"result", confirmed ? "1" : "0"}});
  CloseMenu();
  if (!isClosing()) args_ = {};  // it was not allowed to
}

// Who hears the answer may close all menus, this one included.
void ConfirmationScript::Pop() {
  MenuScript::Pop();
  std::exchange(ConfirmationSubmitted, {})(*this, args_);
  if (const auto callback = std::exchange(callback_, nullptr)) callback(args_.confirmed);
  TransitionComplete();
}

Routine<bool> confirm(std::string text) {
  const auto manager = UIManager::Instance();
  co_return co_await answerOf(manager ? manager->DisplayConfirmation(text) : nullptr);
}

Routine<bool> answerOf(Ref<ConfirmationScript> popup) {
  struct : Tracked {
    std::optional<bool> answer;
  } waiting;  // gone when nobody waits any more
  if (popup) {
    popup->ConfirmationSubmitted.subscribe(
        &waiting, [&waiting](auto&, const ConfirmationEventArgs& args) { waiting.answer = args.confirmed; });
  }
  co_await until([&] { return waiting.answer.has_value() || !popup; });
  co_return waiting.answer.value_or(false);
}

Ref<ConfirmationScript> ask(const std::string& text, const Component* owner,
                            std::function<void()> whenConfirmed) {
  const auto manager = UIManager::Instance();
  ConfirmationScript* popup = manager ? manager->DisplayConfirmation(text) : nullptr;
  if (popup) {
    popup->ConfirmationSubmitted.subscribe(
        owner, [whenConfirmed = std::move(whenConfirmed)](ConfirmationScript&, const auto& args) {
          if (args.confirmed) whenConfirmed();
        });
  }
  return popup;
}

}  // namespace quav
