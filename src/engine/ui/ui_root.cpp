#include "engine/ui/ui_root.h"

#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/event_camera.h"

namespace quav {

void UiRoot::describe(TypeBuilder<UiRoot>& type) {
  type.base<Panel>();
  type.field("activeHeight", &UiRoot::activeHeight, &UiRoot::setActiveHeight);
}

void UiRoot::OnCreated() {
  constexpr float distance = 1000;  // widgets may stand that far before and behind the root
  if (object().layer() == 0) object().setLayerOfAll(layerNamed("UI"));
  SceneObject& eye = scene().create("UI Camera", &object());
  eye.transform().setPosition({0, 0, distance});
  camera_ = eye.add<Camera>();
  camera_->orthographic = true;
  camera_->farPlane = 2 * distance;
  camera_->clear = Camera::Clear::depth;
  camera_->only = object();
  camera_->depth = 10;  // after those that show the world
  eye.add<EventCamera>();
  fitScreen();
}

void UiRoot::setActiveHeight(int height) {
  activeHeight_ = std::max(height, 1);
  if (camera_) fitScreen();
}

float UiRoot::pixelSizeAdjustment() const {
  const Vec2 screen(glm::max(engine().graphics().size(), IVec2(1)));
  return static_cast<float>(activeHeight_) / std::min(screen.y, screen.x / narrowestAspect);
}

Rect UiRoot::safeArea() const {
  const Rect safe = engine().input().screen().safeArea;
  const float unit = pixelSizeAdjustment();
  return {rect().x + safe.x * unit, rect().y + safe.y * unit, safe.width * unit, safe.height * unit};
}

void UiRoot::fitScreen() {
  setSize(IVec2(glm::round(Vec2(engine().graphics().size()) * pixelSizeAdjustment())));
  camera_->orthographicSize = static_cast<float>(size().y) / 2;
}

void UiRoot::OnLateFrame() {
  fitScreen();
  Panel::OnLateFrame();
}

// Renderers among the widgets are drawn before this panel tells them where.
void UiRoot::OnBeforeDraw(Camera& camera) {
  if (camera_ == Ref(camera)) stack();
}

void SafeArea::OnLateFrame() {
  const auto* root = object().getInParents<UiRoot>();
  if (!root) return;
  const Rect area = root->safeArea();
  setSize({static_cast<int>(area.width), static_cast<int>(area.height)});
  object().transform().setWorldPosition(root->object().transform().pointToWorld(
      {area.x + area.width * pivot().x, area.y + area.height * pivot().y, 0}));
}

}  // namespace quav
