#include "menus/hud/info_frame.h"

#include "engine/graphics/camera.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/input/input_manager.h"
#include "localization/vyk_localization.h"
#include "ui/core/ui_manager.h"

namespace quav {

// --- InfoFrameScript

void InfoFrameScript::describe(TypeBuilder<InfoFrameScript>& type) {
  type.base<Component>();
  type.needs<&InfoFrameScript::label_>();
}

void InfoFrameScript::Init(const std::string& text) {
  label_->setText(text);
  UpdatePosition();
}

void InfoFrameScript::OnFrame() { InputManager::IsTouchDown(0) ? UpdatePosition() : object().destroy(); }

// Above the finger and to its left, and wholly on the screen.
void InfoFrameScript::UpdatePosition() {
  const auto manager = UIManager::Instance();
  Camera* camera = Camera::showing(object());
  if (!manager || !manager->frontPopupBoundsWidget || !camera || !InputManager::IsTouchDown(0)) return;
  constexpr float besideFinger = 0.2f;
  const SceneObject& space = *object().parent();
  const Vec2 touch =
      PointerEvent{.camera = camera, .position = InputManager::GetTouchDown(0)}.positionOn(space);
  const Rect room = manager->frontPopupBoundsWidget->boundsIn(space);
  const Vec2 size(object().require<Widget>().size());
  const Vec2 place = touch + size * Vec2(-0.5f - besideFinger, 0.5f);
  object().transform().setPosition(Vec3(keptWithin(room, size, place), 0));
}

// --- InfoObjectScript

void InfoObjectScript::describe(TypeBuilder<InfoObjectScript>& type) {
  type.base<Component>();
  type.fields<&InfoObjectScript::text_, &InfoObjectScript::infoFrameTemplate_>();
}

void InfoObjectScript::OnPressed(const PointerEvent&) {
  if (!infoFrame_) startRoutine(showAfterAMoment());
}

Routine<> InfoObjectScript::showAfterAMoment() {
  co_await seconds(0.35);
  const auto manager = UIManager::Instance();
  if (!manager || !infoFrameTemplate_) co_return;
  infoFrame_ = infoFrameTemplate_->copy(scene(), manager->frontPopupRoot.get()).require<InfoFrameScript>();
  infoFrame_->Init(VykLocalization::getString(text_));
}

}  // namespace quav
