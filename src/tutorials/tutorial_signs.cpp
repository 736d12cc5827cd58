#include "tutorials/tutorial_signs.h"

#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/tween/curve.h"
#include "engine/ui/widget.h"
#include "island/entities/ui_game_entity.h"

namespace quav {

namespace {

// Where a thing is seen, in the space of an object of the interface: a widget as it stands there, something
// of the island as a point.
enum class Spot { top, middle };
Rect placeOnScreen(const SceneObject& thing, Spot spot, const SceneObject& space) {
  if (const Widget* widget = thing.get<Widget>()) return widget->boundsIn(space);
  const Camera *island = Camera::main(thing.scene()), *interface = Camera::showing(space);
  if (!island || !interface) return {};
  const Transform& eye = island->object().transform();
  const auto* view = thing.get<UIGameEntity>();
  Vec3 place = thing.transform().worldPosition();
  if (view && spot == Spot::middle) place += view->CameraCenterOffset();
  if (view && spot == Spot::top) {
    const Vec3 offset = view->NotificationOffset();
    place += offset.x * eye.right() + offset.y * eye.up();
    // An icon that waits there stays in sight.
    const Ref<SceneObject>& icon = view->notificationIcon();
    const auto* picture = icon ? icon->getInChildren<SpriteRenderer>() : nullptr;
    if (picture && picture->enabled()) place += picture->bounds().size().y * eye.up();
  }
  const Vec2 point(space.transform().pointToLocal(interface->screenToWorld(island->worldToScreen(place))));
  return {point.x, point.y, 0, 0};
}

}  // namespace

// --- TutorialPointer

void TutorialPointer::describe(TypeBuilder<TutorialPointer>& type) {
  type.base<Component>();
  type.needs<&TutorialPointer::arrow_>();
}

void TutorialPointer::Init(SceneObject& target, NotificationDirection side) {
  target_ = target;
  side_ = side;
  // The arrow is drawn pointing down.
  constexpr std::array turns{0.0f, 180.0f, 90.0f, -90.0f};
  object().transform().setAngles({0, 0, turns.at(static_cast<std::size_t>(side))});
  OnLateFrame();
}

void TutorialPointer::OnLateFrame() {
  arrow_->setActive(target_ && target_->isActive());
  if (!arrow_->activeSelf()) return;
  const Rect area = placeOnScreen(*target_, Spot::top, *object().parent());
  constexpr std::array sides{Vec2(0, 1), Vec2(0, -1), Vec2(-1, 0), Vec2(1, 0)};
  const Vec2 side = sides.at(static_cast<std::size_t>(side_));
  object().transform().setPosition(Vec3(area.center() + side * Vec2(area.width, area.height) * 0.5f, 0));
}

// --- TutorialHand

void TutorialHand::describe(TypeBuilder<TutorialHand>& type) {
  type.base<Component>();
  type.needs<&TutorialHand::hand_>();
}

void TutorialHand::Init(SceneObject& from, SceneObject& to) {
  from_ = from;
  to_ = to;
  begin_ = engine().time();
  OnLateFrame();
}

std::optional<TutorialHand::Way> TutorialHand::way() const {
  return hand_->activeSelf() && from_ && to_ ? std::optional(Way{from_.get(), to_.get()}) : std::nullopt;
}

void TutorialHand::OnLateFrame() {
  constexpr double rest = 0.25, sweep = 1.35;
  hand_->setActive(from_ && from_->isActive() && to_ && to_->isActive());
  if (!hand_->activeSelf()) return;
  const auto middle = [this](const SceneObject& thing) {
    return placeOnScreen(thing, Spot::middle, *object().parent()).center();
  };
  const double time = std::fmod(engine().time() - begin_, rest + sweep) - rest;
  const auto way = static_cast<float>(Curve(Ease::quadOut).at(std::max(time, 0.0) / sweep));
  object().transform().setPosition(Vec3(glm::mix(middle(*from_), middle(*to_), way), 0));
}

}  // namespace quav
