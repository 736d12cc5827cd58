#include "ui/core/android_input_router.h"

#include "base/containers.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/text/text_input.h"
#include "engine/ui/pointer.h"
#include "foundation/singletons/per_engine.h"
#include "localization/vyk_localization.h"
#include "model/player/player_state.h"
#include "ui/core/input_lock.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"

namespace quav {

bool backKeyIsFree() {
  if (!GameServerState::InstanceExists()) return true;
  const auto& player = GameServerState::Instance().activePlayer;
  return !player || player->info.tutorialComplete;
}

AndroidInputRouter& AndroidInputRouter::Instance() {
  static auto& instance = *new PerEngine<Ref<AndroidInputRouter>>;
  if (*instance) return **instance;
  Scene& scene = Engine::current().scene();
  const auto found = scene.all<AndroidInputRouter>();
  *instance = found.empty() ? scene.create("Android Input Router").add<AndroidInputRouter>() : *found.front();
  return **instance;
}

void AndroidInputRouter::dropDead() {
  std::erase_if(registeredComponents_, [](const Handler& one) { return !one.owner; });
}

void AndroidInputRouter::Register(IAndroidBackHandleable& handler) {
  dropDead();
  if (contains(registeredComponents_, &handler, &Handler::handler)) return;
  registeredComponents_.push_back({dynamic_cast<Component&>(handler), &handler});
}

void AndroidInputRouter::Unregister(const IAndroidBackHandleable& handler) {
  dropDead();
  if (registeredComponents_.empty()) return;
  if (registeredComponents_.back().handler == &handler) return registeredComponents_.pop_back();
  Log::info(
      "AndroidInputRouter: The component you tried to unregister was not the most recently registered "
      "component.");
}

void AndroidInputRouter::PassOn(const IAndroidBackHandleable& handler) {
  const auto isIt = [&](const Handler& one) { return one.handler == &handler; };
  if (std::erase_if(registeredComponents_, isIt) > 0) press();
}

void AndroidInputRouter::OnFrame() {
  const SceneObject* focused = engine().pointer().focused();
  const bool wasWriting = std::exchange(isWriting_, focused && focused->get<TextInput>());
  if (engine().input().wentDown(Key::back) && !wasWriting && !InputLock::isHeld()) press();
}

void AndroidInputRouter::press() {
  dropDead();
  if (!registeredComponents_.empty()) {
    IAndroidBackHandleable& last = *registeredComponents_.back().handler;
    if (last.CanHandlePress()) last.AndroidBackPressed();
  } else if (!activeConfirmation_) {
    const bool isVisiting = GameServerState::InstanceExists() && GameServerState::Instance().isVisiting();
    isVisiting ? PromptToReturnHome() : PromptToQuit();
  }
}

void AndroidInputRouter::PromptToQuit() {
  activeConfirmation_ = ask(Localize_Get("CONFIRMATION_QUIT_GAME"), this, [this] { engine().quit(); });
}

void AndroidInputRouter::PromptToReturnHome() {
  activeConfirmation_ =
      ask(Localize_Get("CONFIRMATION_RETURN_HOME"), this, [] { GameServerState::Instance().returnHome(); });
}

}  // namespace quav
