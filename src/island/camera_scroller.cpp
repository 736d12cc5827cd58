#include "island/camera_scroller.h"

#include <cmath>

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/input/finger_speed.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/input/input_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "media/midi/midi_manager.h"
#include "ui/core/input_lock.h"
#include "ui/core/menu_script.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

constexpr float zoomDistanceScale = 40, halfAngleAtThat = 0.2679492f;  // the tangent of 15 degrees
constexpr float firstZoom = 0.85f;
constexpr float farthestToSeeWell = 0.65f;
constexpr float tapDistance = 20;  // pixels
constexpr float zoomTime = 0.2f;
constexpr float earAngle = 0.10471976f;  // radians
constexpr float furthestSwing = 20;      // units a second, and by how much it falls each second
constexpr float wheelStep = 0.1f;

bool menuKeepsZoom() {
  const auto manager = UIManager::Instance();
  const SceneObject* menu = manager ? manager->TopMenu() : nullptr;
  const auto* script = menu ? menu->get<MenuScript>() : nullptr;
  return script && script->zoomBehaviour == MenuScript::ZoomBehaviour::Block;
}

Vec3 shortened(Vec3 vector, float length) {
  const float now = glm::length(vector);
  return now > length ? vector * (length / now) : vector;
}

// How far into the border of that width a place is, from -1 at the lower end to 1 at the upper one.
float intoBorder(float place, float size, float border) {
  if (place < border) return place / border - 1;
  return place > size - border ? (place - (size - border)) / border : 0;
}

}  // namespace

bool CameraFocalPoint::Move(float dx, float dy) {
  Transform& place = object().transform();
  place.setWorldPosition(place.worldPosition() + place.right() * dx + place.forward() * dy);
  return true;
}

void CameraScroller::describe(TypeBuilder<CameraScroller>& type) {
  type.base<Component>();
  type.fields<&CameraScroller::minZoom, &CameraScroller::maxZoom, &CameraScroller::minFov,
              &CameraScroller::maxFov, &CameraScroller::focalPoint, &CameraScroller::listener>();
}

CameraScroller* CameraScroller::main(const Scene& scene) {
  const Camera* camera = Camera::main(scene);
  return camera ? camera->object().get<CameraScroller>() : nullptr;
}

Camera& CameraScroller::camera() const { return object().require<Camera>(); }
Vec3 CameraScroller::right() const { return object().transform().right(); }
Vec3 CameraScroller::forward() const { return -object().transform().forward(); }  // cameras look backwards
Vec3 CameraScroller::islandUp() const { return glm::normalize(glm::cross(Vec3(0, 1, 0), right())); }

void CameraScroller::OnCreated() { camera().transparencySort = Camera::TransparencySort::alongView; }

void CameraScroller::OnStarted() {
  const float distance = glm::dot(-object().transform().worldPosition(), forward());
  earDistance_ = std::max(distance, 0.0f) * std::tan(earAngle / 2);
  if (listener) listener->transform().setWorldRotation(object().transform().worldRotation());
}

void CameraScroller::setGrid(Grid& grid) {
  grid_ = grid;
  minZoom = grid.minZoom;
  maxZoom = grid.maxZoom;
  if (!BoundingCube) BoundingCube = scene().find("BoundingCube");
  currentGroundPt_ = targetGroundPt_ = defaultGroundPoint();
  currentZoom_ = targetZoom_ = std::clamp(firstZoom, minZoom, maxZoom);

  const PlayerOptions& options = playerOptions();
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  isOwn_ = island >= 0 && !GameServerState::Instance().isVisiting();
  const CameraSettings kept = isOwn_ ? options.getIslandCameraSettings(island) : CameraSettings();
  if (kept.zoom != 0) {
    FocusOn(kept.position, kept.zoom);
  } else {
    FocusOn(currentGroundPt_, firstZoom);
  }
  SetFOV(static_cast<float>(options.fieldOfView));
  placeCamera();
}

void CameraScroller::saveCameraSettings() const {
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  if (!grid_ || !isOwn_ || island < 0 || currentZoom_ == 0 || !GameServerState::InstanceExists()) return;
  playerOptions().setIslandCameraSettings(island, {currentGroundPt_, currentZoom_});
}

// --- points on the ground

Vec3 CameraScroller::toGround(const Ray& ray, Bounds bounds) const {
  const auto groundUnder = [&](const Ray& ray) {
    if (const auto hit = engine().physics().cast(ray, {LayerMask::of({"Camera Mesh"})})) return hit->point;
    const Transform* cube = BoundingCube ? &BoundingCube->transform() : nullptr;
    const auto distance =
        cube ? distanceToPlane(ray, cube->worldPosition(), cube->up()) : std::optional<float>();
    return distance ? ray.at(*distance) : ray.origin;
  };
  const Vec3 point = groundUnder(ray);
  if (bounds == Bounds::ignore || !BoundingCube) return point;
  resizeBounds();
  const Transform& cube = BoundingCube->transform();
  Vec3 inside = cube.pointToLocal(point);
  inside.x = std::clamp(inside.x, -0.5f, 0.5f);
  inside.z = std::clamp(inside.z, -0.5f, 0.5f);
  return pointToGround(cube.pointToWorld(inside), Bounds::ignore);
}

// The further away the camera is, the less there is to pan to. On its way it may go where it is going.
void CameraScroller::resizeBounds() const {
  if (!grid_ || !grid_->updateBoundingArea) return;
  const float factor = minZoom - std::min(currentZoom_, targetZoom_) + 1;
  Transform& cube = BoundingCube->transform();
  const float x = std::clamp(grid_->boundingXMax * factor, grid_->boundingXMin, grid_->boundingXMax);
  const float z = std::clamp(grid_->boundingZMax * factor, grid_->boundingZMin, grid_->boundingZMax);
  cube.setScale({x, cube.scale().y, z});
}

Vec3 CameraScroller::pointToGround(Vec3 point, Bounds bounds) const {
  constexpr float far = 1000;
  return toGround({point - forward() * far, forward()}, bounds);
}

Vec3 CameraScroller::screenToGround(Vec2 point, Bounds bounds) const {
  return toGround(camera().screenToRay(point), bounds);
}

Vec3 CameraScroller::defaultGroundPoint() const {
  const bool isSet = grid_ && grid_->defaultGroundPt;
  return pointToGround(isSet ? grid_->defaultGroundPt->transform().worldPosition() : Vec3(0), Bounds::keep);
}

// The view's middle, and the offset as its island lies.
Vec3 CameraScroller::entityPoint() const {
  const Vec3 aside = focalPoint ? focalPoint->object().transform().right() : right();
  const Vec3 away = focalPoint ? focalPoint->object().transform().forward() : islandUp();
  return entityToFollow_->object().transform().worldPosition() + entityToFollow_->CameraCenterOffset() +
         aside * followOffset_.x + away * followOffset_.y;
}

void CameraScroller::placeCamera() {
  const float angle = glm::radians(camera().fieldOfView) / 2;
  const float distance = zoomDistanceScale * currentZoom_ * halfAngleAtThat / std::tan(angle);
  const Vec3 ground = pointToGround(currentGroundPt_, Bounds::keep);
  object().transform().setWorldPosition(ground - forward() * distance + shake_);
}

// --- moving

void CameraScroller::FocusOn(Vec3 point, float finalZoom, float speedMultiplier) {
  setZoom(finalZoom);
  isGliding_ = true;
  targetGroundPt_ = pointToGround(point, Bounds::keep);
  groundDamping_.rest();
  zoomDamping_.rest();
  camPosVel_ = Vec3(0);
  focusSpeedMultiplier_ = speedMultiplier;
}

void CameraScroller::FocusOn(const SceneObject& view, Vec2 offset, float zoomLevel, float speedMultiplier) {
  auto* entity = view.get<UIGameEntity>();
  const float zoom = zoomLevel > 0 ? zoomLevel : currentZoom_;
  if (!entity) return FocusOn(view.transform().worldPosition(), zoom, speedMultiplier);
  entityToFollow_ = entity;
  followOffset_ = offset;
  FocusOn(entityPoint(), zoom, speedMultiplier);
  entityToFollow_ = entity;
}

void CameraScroller::lookAt(const SceneObject& view) {
  FocusOn(view, Vec2(0), std::min(currentZoom_, farthestToSeeWell), 1);
}

void CameraScroller::FocusOnDefault(float finalZoom, float speedMultiplier) {
  FocusOn(defaultGroundPoint(), finalZoom, speedMultiplier);
}

void CameraScroller::comeNear(const SceneObject& view) {
  constexpr float near = 0.55f, inland = 0.3f;
  const Vec3 place = view.transform().worldPosition();
  const Vec2 seen = Vec2(camera().worldToViewport(place));
  // Not at the edge, where buttons are.
  const bool isInSight = seen.x > 0.1f && seen.x < 0.9f && seen.y > 0.2f && seen.y < 0.8f;
  if (!isInSight || currentZoom_ > farthestToSeeWell)
    FocusOn(glm::mix(place, defaultGroundPoint(), inland), near);
}

void CameraScroller::comeBack(View there, View before) {
  constexpr float nearby = 1, zoomNearby = 0.05f;
  goingBack_ = startRoutine([](CameraScroller& camera, View there, View before) -> Routine<> {
    co_await nextFrame();
    const View now = camera.view();
    const bool isStillThere =
        glm::distance(now.ground, there.ground) < nearby && std::abs(now.zoom - there.zoom) < zoomNearby;
    const bool isDragged = InputManager::IsTouchDown(0);
    if (isStillThere && !isDragged && !camera.isUsed()) camera.FocusOn(before.ground, before.zoom);
  }(*this, there, before));
}

bool CameraScroller::isUsed() const { return !grid_ || grid_->SelectedEntity || grid_->MovingEntity; }

void CameraScroller::PanCamera(float x, float y) {
  targetGroundPt_ = pointToGround(currentGroundPt_ + right() * x + islandUp() * y, Bounds::keep);
  currentGroundPt_ = targetGroundPt_;
  entityToFollow_ = nullptr;
}

float CameraScroller::setZoom(float zoom) {
  entityToFollow_ = nullptr;
  const float before = std::exchange(targetZoom_, std::max(std::min(zoom, maxZoom), minZoom));
  return targetZoom_ - before;
}

void CameraScroller::SetFOV(float degrees) {
  fovTween_.kill();
  camera().fieldOfView = degrees;
}

void CameraScroller::FOVTo(float degrees) {
  constexpr double time = 0.5;
  const float now = camera().fieldOfView, target = std::clamp(degrees, minFov, maxFov);
  fovTween_.kill();
  if (target == now) return;
  fovTween_ = engine().tweens().between(
      *this, now, target, [this](float value) { camera().fieldOfView = value; }, {.duration = time});
}

void CameraScroller::Shake(double duration, Vec3 strength, double vibrato, Curve curve) {
  engine().tweens().shake({*this, [this] { return shake_; }, [this](Vec3 now) { shake_ = now; }},
                          {.strength = strength, .vibrato = vibrato, .randomness = 45},
                          {.duration = duration, .curve = std::move(curve)});
}

// --- a frame

void CameraScroller::OnFrame() {
  if (!grid_ || (InputLock::isHeld() && !isGliding_)) return;
  const auto delta = static_cast<float>(engine().delta());
  if (isGliding_ && isTakenOver()) {
    setZoom(currentZoom_);
    isGliding_ = false;
  }
  if (isGliding_) {
    glide(delta);
  } else if (followsFingers) {
    followFingers(delta);
  }
  placeCamera();
  placeEar();
}

// By a finger that comes down on the island.
bool CameraScroller::isTakenOver() const {
  return followsFingers && !InputLock::isHeld() && InputManager::IsNewTouchDown(0) &&
         !isOnHud(InputManager::GetTouchDown(0));
}

void CameraScroller::glide(float delta) {
  hudTouched_ = gotTouchDown_ = false;
  if (entityToFollow_) targetGroundPt_ = pointToGround(entityPoint(), Bounds::keep);
  currentGroundPt_ = groundDamping_.step(currentGroundPt_, targetGroundPt_, damping(), delta);
  currentZoom_ = zoomDamping_.step(currentZoom_, targetZoom_, damping(), delta);
  const float way = glm::distance(currentGroundPt_, targetGroundPt_);
  if (std::abs(currentZoom_ - targetZoom_) > 0.01f || way >= (entityToFollow_ ? 0.4f : 0.01f)) return;
  isGliding_ = false;
  targetZoom_ = currentZoom_;
  CameraMovementEnded();
}

void CameraScroller::followFingers(float delta) {
  if (!grid_->SelectedEntity) entityToFollow_ = nullptr;
  if (entityToFollow_) {
    targetGroundPt_ = pointToGround(entityPoint(), Bounds::keep);
    currentGroundPt_ = groundDamping_.step(currentGroundPt_, targetGroundPt_, damping(), delta);
  }
  const bool isPinching = InputManager::IsTouchDown(0) && InputManager::IsTouchDown(1);
  if (InputManager::IsNewTouchDown(0) || (!isPinching && wasPinching_)) beginTouch();
  wasPinching_ = isPinching;
  if (!isPinching) pullAtEdges(delta);
  if (InputManager::IsNewTouchUp(0)) return endTouch(isPinching);
  const bool isDragged = drag(isPinching, delta);
  if (!menuKeepsZoom()) {
    pinchOrTurnWheel(isPinching);
    currentZoom_ = zoomDamping_.step(currentZoom_, targetZoom_, zoomTime, delta);
  }
  if (entityToFollow_) return;
  if (isDragged) {
    currentGroundPt_ = targetGroundPt_;
  } else {
    swing(delta);
  }
}

void CameraScroller::beginTouch() {
  gotTouchDown_ = true;
  camPosVel_ = Vec3(0);
  targetGroundPt_ = currentGroundPt_;
  const Vec2 point = InputManager::GetTouchDown(0);
  if (isOnHud(point)) {
    hudTouched_ = true;
    return;
  }
  entityToFollow_ = nullptr;
  firstDownGroundPt_ = screenToGround(point, Bounds::ignore);
  lastTouchPt_ = point;
  distanceDragged_ = 0;
}

void CameraScroller::pullAtEdges(float delta) {
  constexpr float speed = 10;
  if (!grid_->MovingEntity || !grid_->MovingEntity->dragging || !InputManager::IsTouchDown(0)) return;
  const Vec2 point = InputManager::GetTouchDown(0), size(engine().input().screen().size);
  const Vec2 pull(intoBorder(point.x, size.x, 0.25f * size.x), intoBorder(point.y, size.y, 0.4f * size.y));
  if (pull != Vec2(0)) PanCamera(pull.x * speed * delta, pull.y * speed * delta);
}

void CameraScroller::endTouch(bool isPinching) {
  if (!isPinching && gotTouchDown_ && !hudTouched_) {
    if (!engine().input().isCancelled(0) && !isOnHud(InputManager::GetTouchUp(0))) {
      camPosVel_ = shortened(-panSpeed_, furthestSwing);
      EntityTouched();
      if (!grid_->SelectedEntity && distanceDragged_ <= tapDistance) CameraTapped();
    }
    distanceDragged_ = 0;
  }
  hudTouched_ = gotTouchDown_ = false;
}

// The point that a finger has grabbed stays under it.
bool CameraScroller::drag(bool isPinching, float delta) {
  const bool isHolding = grid_->MovingEntity && grid_->MovingEntity->dragging;
  if (isPinching || !gotTouchDown_ || hudTouched_ || !InputManager::IsTouchDown(0) || isHolding) {
    panSpeed_ = Vec3(0);
    return false;
  }
  constexpr float countsOnHud = 10;  // pixels
  const Vec2 point = InputManager::GetTouchDown(0);
  if (distanceDragged_ <= countsOnHud && isOnHud(point)) return false;
  entityToFollow_ = nullptr;
  const float way = glm::distance(point, std::exchange(lastTouchPt_, point));
  const Vec3 step = screenToGround(point, Bounds::ignore) - firstDownGroundPt_;
  targetGroundPt_ = pointToGround(targetGroundPt_ - step, Bounds::keep);
  followFinger(panSpeed_, step, 0.5f, delta);
  distanceDragged_ += way;
  // What may still become a tap ends no selection.
  const float slipped = glm::distance(point, InputManager::GetTouchDownStart(0));
  if (way > 0.001f && slipped >= slipLimit(engine())) CameraDragged();
  return true;
}

void CameraScroller::pinchOrTurnWheel(bool isPinching) {
  if (!isPinching) {
    pinch_.reset();
    const float notches = engine().input().wheel();
    if (notches == 0 || engine().input().buttonIsDown(0) || isOnHud(engine().input().mousePosition())) return;
    setZoom(targetZoom_ - notches * wheelStep);
    CameraZoomed();
    return;
  }
  const Vec2 first = InputManager::GetTouchDown(0), second = InputManager::GetTouchDown(1);
  if (isOnHud(first) || isOnHud(second)) return;
  if (!pinch_) {
    pinch_ = {currentZoom_, InputManager::GetTouchDownStart(0), InputManager::GetTouchDownStart(1)};
  }
  const float density = engine().input().screen().density, pixelsForOne = density < 1 ? 480 : 3 * density;
  const float apart = glm::distance(pinch_->first, pinch_->second) - glm::distance(first, second);
  targetZoom_ = std::clamp(pinch_->zoom + apart / pixelsForOne, minZoom, maxZoom);
  const bool isZoomed = targetZoom_ != pinch_->zoom;
  // At a limit it begins anew, so that turning back counts at once.
  if (targetZoom_ == minZoom || targetZoom_ == maxZoom) pinch_ = {targetZoom_, first, second};
  if (isZoomed) CameraZoomed();
}

void CameraScroller::swing(float delta) {
  const float speed = glm::length(camPosVel_), left = speed - furthestSwing * delta;
  if (speed == 0 || left <= 0.1f) {
    camPosVel_ = Vec3(0);
    return;
  }
  camPosVel_ *= left / speed;
  currentGroundPt_ = targetGroundPt_ = pointToGround(targetGroundPt_ + camPosVel_ * delta, Bounds::keep);
}

// Between the ground and the camera, so that all sing from where they are seen; closer by, they differ more.
void CameraScroller::placeEar() {
  const float away = 2 * currentZoom_;
  if (listener) listener->transform().setWorldPosition(currentGroundPt_ - forward() * (away * earDistance_));
  if (MidiManager::Exists()) {
    MidiManager::Instance()->SetVolumeScale(earDistance_ * std::pow(away, 0.7f) * 0.7298278f);
  }
}

}  // namespace quav
