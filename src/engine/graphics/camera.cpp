#include "engine/graphics/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/render_target.h"
#include "engine/scene/scene.h"

namespace quav {

void Camera::describe(TypeBuilder<Camera>& type) {
  type.base<Component>();
  type.fields<&Camera::depth, &Camera::cullingMask, &Camera::clear, &Camera::background, &Camera::viewport,
              &Camera::orthographic, &Camera::fieldOfView, &Camera::orthographicSize,
              &Camera::narrowestAspect, &Camera::nearPlane, &Camera::farPlane, &Camera::transparencySort,
              &Camera::effect>();
}

void Camera::OnCreated() { engine().graphics().cameras_.push_back(this); }
void Camera::OnDestroyed() { std::erase(engine().graphics().cameras_, this); }

void Camera::copySettings(const Camera& other) {
  depth = other.depth;
  cullingMask = other.cullingMask;
  only = other.only;
  clear = other.clear;
  background = other.background;
  viewport = other.viewport;
  orthographic = other.orthographic;
  fieldOfView = other.fieldOfView;
  orthographicSize = other.orthographicSize;
  narrowestAspect = other.narrowestAspect;
  nearPlane = other.nearPlane;
  farPlane = other.farPlane;
  aspect = other.aspect;
  transparencySort = other.transparencySort;
  target = other.target;
  effect = other.effect;
  depthTextureMode = other.depthTextureMode;
  object().transform().setWorldPosition(other.object().transform().worldPosition());
  object().transform().setWorldRotation(other.object().transform().worldRotation());
}

Camera* Camera::main(const Scene& scene) {
  for (Camera* camera : scene.engine().graphics().cameras()) {
    if (camera->object().tag() == "MainCamera") return camera;
  }
  return nullptr;
}

Camera* Camera::showing(const SceneObject& object) {
  Camera* last = nullptr;
  for (Camera* camera : object.scene().engine().graphics().cameras()) {
    if (camera->sees(object) && !camera->target) last = camera;
  }
  return last;
}

bool Camera::sees(const SceneObject& object) const {
  return cullingMask.has(object.layer()) && (!only.isSet() || (only && object.isBelow(*only)));
}

Rect Camera::pixelRect() const {
  const Vec2 size(target ? target->size() : engine().graphics().size());
  return {viewport.x * size.x, viewport.y * size.y, viewport.width * size.x, viewport.height * size.y};
}

float Camera::actualAspect() const {
  if (aspect > 0) return aspect;
  const Rect pixels = pixelRect();
  return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Mat4 Camera::viewMatrix() const {
  // The object's scale is not the camera's business.
  const Transform& place = object().transform();
  return glm::mat4_cast(glm::conjugate(place.worldRotation())) *
         glm::translate(Mat4(1), -place.worldPosition());
}

float Camera::halfHeight() const {
  const float height = orthographic ? orthographicSize : std::tan(glm::radians(fieldOfView) / 2);
  return height * std::max(1.0f, narrowestAspect / actualAspect());
}

Mat4 Camera::projectionMatrix() const {
  const float aspect = actualAspect(), height = halfHeight(), width = height * aspect;
  if (!orthographic) return glm::perspective(2 * std::atan(height), aspect, nearPlane, farPlane);
  return glm::ortho(-width, width, -height, height, nearPlane, farPlane);
}

Vec3 Camera::worldToViewport(Vec3 world) const {
  const Vec4 view = viewMatrix() * Vec4(world, 1);
  const Vec4 clip = projectionMatrix() * view;
  return {clip.x / clip.w * 0.5f + 0.5f, clip.y / clip.w * 0.5f + 0.5f, -view.z};
}

Vec3 Camera::viewportToWorld(Vec3 viewport) const {
  const float height = halfHeight() * (orthographic ? 1 : viewport.z);
  const Vec3 view((viewport.x * 2 - 1) * height * actualAspect(), (viewport.y * 2 - 1) * height, -viewport.z);
  const Transform& place = object().transform();
  return place.worldPosition() + place.worldRotation() * view;
}

Vec3 Camera::viewportToScreen(Vec3 viewport) const {
  const Rect pixels = pixelRect();
  return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Vec3 Camera::screenToViewport(Vec3 screen) const {
  const Rect pixels = pixelRect();
  return {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z};
}

Vec3 Camera::worldToScreen(Vec3 world) const { return viewportToScreen(worldToViewport(world)); }
Vec3 Camera::screenToWorld(Vec3 screen) const { return viewportToWorld(screenToViewport(screen)); }

Ray Camera::viewportToRay(Vec2 viewport) const {
  const Vec3 start = viewportToWorld(Vec3(viewport, nearPlane));
  return {start, glm::normalize(viewportToWorld(Vec3(viewport, nearPlane + 1)) - start)};
}
Ray Camera::screenToRay(Vec2 screen) const { return viewportToRay(Vec2(screenToViewport(Vec3(screen, 0)))); }

void Camera::drawInto(RenderTarget& target, const Shader* replacement, std::string_view tag) {
  engine().graphics().draw(*this, target, replacement, tag);
}

}  // namespace quav
