#include "foundation/input/input_manager.h"

#include <array>
#include <vector>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/event_camera.h"
#include "foundation/singletons/per_engine.h"
#include "foundation/singletons/static_updater.h"

namespace quav {
namespace {

struct Finger {
  bool isDown = false, isNewDown = false, isNewUp = false;
  bool isDragged = false;  // seen after the frame in which it came down
  Vec2 start{0}, last{0}, delta{0}, up{0};
  double downAt = 0;
  float heldFor = 0;  // when it left
};

struct State {
  std::array<Finger, InputManager::MAX_TOUCH> fingers;
  bool isEnabled = true, areDispatchersEnabled = true;
  std::vector<Ref<EventCamera>> switchedOff;
};
PerEngine<State>& state() {
  static auto& state = *new PerEngine<State>;
  return state;
}

const Finger& finger(int index) {
  static const Finger nobody;
  return index >= 0 && index < InputManager::MAX_TOUCH ? state()->fingers[static_cast<std::size_t>(index)]
                                                       : nobody;
}

void follow(Finger& finger, const Touch& touch, double now) {
  finger.isNewDown = touch.phase == TouchPhase::began;
  if (finger.isNewDown) {
    finger.isDown = true;
    finger.isDragged = false;
    finger.start = finger.last = touch.position;
    finger.delta = Vec2(0);
    finger.downAt = now;
  } else if (finger.isDown) {  // it may have come down while nobody was to notice
    finger.delta = touch.position - finger.last;
    finger.last = touch.position;
    finger.isDown = finger.isDragged = touch.isDown();
    if (finger.isDown) return;
    finger.isNewUp = true;
    finger.up = touch.position;
    finger.heldFor = static_cast<float>(now - finger.downAt);
  }
}

}  // namespace

void InputManager::Initialize() {
  state()->fingers = {};
  StaticUpdater::Add("Input", Tick);
}

void InputManager::Tick() {
  if (!state()->isEnabled) return;
  for (Finger& finger : state()->fingers) finger.isNewUp = false;
  Engine& engine = Engine::current();
  for (const Touch& touch : engine.input().touches()) {
    if (touch.finger < 0 || touch.finger >= MAX_TOUCH) return;  // nor any that came after it
    follow(state()->fingers[static_cast<std::size_t>(touch.finger)], touch, engine.time());
  }
}

bool InputManager::Enabled() { return state()->isEnabled; }
void InputManager::setEnabled(bool enabled) {
  if (enabled != state()->isEnabled) state()->fingers = {};
  state()->isEnabled = enabled;
}

bool InputManager::UIDispatchersEnabled() { return state()->areDispatchersEnabled; }
void InputManager::setUIDispatchersEnabled(bool enabled) {
  if (enabled == std::exchange(state()->areDispatchersEnabled, enabled)) return;
  if (!enabled) {
    for (EventCamera* camera : Engine::current().scene().all<EventCamera>()) {
      if (camera->enabled()) state()->switchedOff.emplace_back(camera);
    }
  }
  for (const auto& camera : state()->switchedOff) {
    if (camera) camera->setEnabled(enabled);
  }
  if (enabled) state()->switchedOff.clear();
}

void InputManager::EnableAll() {
  setEnabled(true);
  setUIDispatchersEnabled(true);
}
void InputManager::DisableAll() {
  setEnabled(false);
  setUIDispatchersEnabled(false);
}

bool InputManager::IsTouchDown(int index) { return finger(index).isDown; }
bool InputManager::IsNewTouchDown(int index) { return finger(index).isNewDown; }
Vec2 InputManager::GetTouchDown(int index) {
  return finger(index).isDragged ? finger(index).last : finger(index).start;
}
Vec2 InputManager::GetTouchDownStart(int index) { return finger(index).start; }
float InputManager::GetTouchDownTime(int index) {
  return finger(index).isDown ? static_cast<float>(Engine::current().time() - finger(index).downAt) : 0;
}
Vec2 InputManager::GetTouchDragDelta(int index) { return finger(index).delta; }
Vec2 InputManager::GetTouchDragTotal(int index) { return finger(index).last - finger(index).start; }

bool InputManager::IsNewTouchUp(int index) { return finger(index).isNewUp; }
Vec2 InputManager::GetTouchUp(int index) { return finger(index).up; }
float InputManager::GetTouchUpTime(int index) { return finger(index).heldFor; }

}  // namespace quav
