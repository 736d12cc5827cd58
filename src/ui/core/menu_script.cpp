#include "ui/core/menu_script.h"

#include <cmath>

#include "engine/animator/animator.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/pointer.h"
#include "localization/vyk_localization.h"
#include "media/sounds/audio_manager.h"
#include "model/catalogue/context_static.h"
#include "ui/core/hud_port.h"
#include "ui/core/island_camera.h"
#include "ui/core/menu_surroundings.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

// Whatever leads its animator away from the exit: nobody can close the menu once more, so it must not stay.
Routine<> goAnyway(MenuScript& menu) {
  co_await seconds(2 * MenuScript::TRANSITION_TIME);
  menu.TransitionComplete();
}

}  // namespace

void MenuScript::describe(TypeBuilder<MenuScript>& type) {
  type.base<Component>();
  type.fields<&MenuScript::title, &MenuScript::titleText_, &MenuScript::waitForTransition,
              &MenuScript::targetCameraOffset, &MenuScript::targetCameraZoom, &MenuScript::context,
              &MenuScript::allowPop, &MenuScript::zoomBehaviour, &MenuScript::SoundOnEnter,
              &MenuScript::SoundOnExit, &MenuScript::sceneRequired, &MenuScript::PopEvent>();
  type.operation("CloseMenu", &MenuScript::CloseMenu);
  type.operation("BackButtonPressed", &MenuScript::BackButtonPressed);
  type.operation("TransitionComplete", &MenuScript::TransitionComplete);
}

// --- coming

void MenuScript::OnCreated() {
  engine().pointer().endClick();
  if (titleText_ && !title.empty()) titleText_->setText(Localize_Get(title));
  MenuSurroundings& around = MenuSurroundings::current();
  around.touchPassed.subscribe(this, [this] {
    if (!closing_) cameraScroller_TouchPassed();
  });
  around.zoomed.subscribe(this, [this] {
    if (!closing_ && zoomBehaviour == ZoomBehaviour::PopMenu) cameraScroller_HandleZoom();
  });
}

void MenuScript::OnStarted() {
  Show();
  if (!closing_ && backKeyIsFree()) AndroidInputRouter::Instance().Register(*this);
}

void MenuScript::Init() {
  if (IslandCamera* camera = target ? IslandCamera::main(scene()) : nullptr)
    camera->FocusOn(*target, targetCameraOffset, targetCameraZoom, 1);
  if (context) HudPort::current().QueueContext(context);
  animator = object().get<Animator>();
  if (animator) animator->setTrigger("Enter");
}

void MenuScript::SetOnCloseCallback(std::function<void()> callback, bool overrideCB) {
  if (overrideCB) onCloseCallback_.clear();
  onCloseCallback_.push_back(std::move(callback));
}

// --- leaving

void MenuScript::PopMenu() {
  if (!allowPop || closing_) return;
  closing_ = true;
  PopEvent();
  Pop();
  AudioManager::PlaySound(SoundOnExit, AudioManager::SoundContext::MENU);
}

void MenuScript::PopQuietly() {
  if (std::exchange(closing_, true)) return;
  Pop();
}

void MenuScript::Pop() {
  engine().pointer().endClick();
  if (animator) {
    animator->setTrigger("Exit");
    startRoutine(goAnyway(*this));
  } else if (!waitForTransition) {
    TransitionComplete();
  }
  if (backKeyIsFree()) AndroidInputRouter::Instance().Unregister(*this);
  const auto callbacks = onCloseCallback_;  // which may set others
  for (const auto& callback : callbacks) {
    if (callback) callback();
  }
}

void MenuScript::stayWhile(bool isAwaited) {
  if (std::exchange(wasAwaited_, isAwaited) && !isAwaited && !closing_) CloseMenu();
}

void MenuScript::CloseMenu() {
  if (const auto manager = UIManager::Instance()) manager->PopSpecificMenu(&object());
}

void MenuScript::AndroidBackPressed() {
  if (closing_) return AndroidInputRouter::Instance().PassOn(*this);
  if (!target || !MenuSurroundings::current().deselect(*target)) CloseMenu();
}

// --- size

void MenuScript::ScaleToScreen() {
  const auto manager = UIManager::Instance();
  const Widget* panel = manager ? manager->object().get<Widget>() : nullptr;
  const Widget* own = object().get<Widget>();
  if (!panel || !own || own->width() == 0 || own->height() == 0) return;
  const Vec2 size(own->size()), room(panel->size());
  float scale = room.x / size.x;
  if (scale * size.y > room.y) scale = room.y / size.y;
  object().transform().setScale(Vec3(scale));
}

void MenuScript::AnchorToEdges() {
  Widget* own = object().get<Widget>();
  if (const auto manager = UIManager::Instance(); manager && own) own->anchorTo(manager->object());
}

// --- MenuColliderPopper

void MenuColliderPopper::describe(TypeBuilder<MenuColliderPopper>& type) {
  type.base<Component>();
  type.fields<&MenuColliderPopper::pop>();
}

void MenuColliderPopper::OnClicked(const PointerEvent&) {
  MenuScript* menu = pop ? pop.get() : object().getInParents<MenuScript>();
  if (!menu) return;
  menu->CloseMenu();
  // What can be done with the view stood beside the menu, unless that had a context of its own.
  if (menu->isClosing() && menu->target && !menu->context)
    MenuSurroundings::current().menuClosedByHand(*menu->target);
}

}  // namespace quav
