#pragma once

#include <optional>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/tween/tweens.h"
#include "island/smooth_damp.h"
#include "ui/core/island_camera.h"

namespace quav {

class Grid;
class UIGameEntity;

// Its right and its forward are the directions of the camera's offsets from what it looks at.
class CameraFocalPoint : public Component {
 public:
  static void describe(TypeBuilder<CameraFocalPoint>& type) { type.base<Component>(); }
  bool Move(float dx, float dy);  // along these two; nothing can stop it
};

// Takes the main camera over an island: it looks at a point of the ground from as far away as the zoom says.
// A finger pans, with a swing at the end; two fingers or the wheel zoom; what is dragged to the edge of the
// screen pulls the view along. Others let it glide somewhere, until it is there or a finger takes over.
class CameraScroller : public Component, public IslandCamera {
 public:
  static void describe(TypeBuilder<CameraScroller>& type);

  static CameraScroller* main(const Scene& scene);  // none while no island is shown

  // Looks at where the player left this island, or at its middle.
  void setGrid(Grid& grid);
  void saveCameraSettings() const;

  // --- moving
  // A zoom of 0 stays as it is; a greater speed multiplier is slower.
  void FocusOn(Vec3 point, float finalZoom, float speedMultiplier = 1);
  // And follows the view, until the player pans or nothing is selected any more.
  void FocusOn(const SceneObject& view, Vec2 offset, float zoomLevel, float speedMultiplier) override;
  void lookAt(const SceneObject& view);  // the same for somebody who wants to find it: from nearby
  // To where the view is seen well, with land around it rather than sea. Stays where that is so.
  void comeNear(const SceneObject& view);
  void FocusOnDefault(float finalZoom, float speedMultiplier = 1);
  void PanCamera(float x, float y);
  float setZoom(float zoom);  // glides there, and says how far that is
  void SetFOV(float degrees);
  void FOVTo(float degrees);
  void Shake(double duration, Vec3 strength, double vibrato, Curve curve = Ease::quadOut);
  bool IsMoving() const { return isGliding_; }
  Zoom zoom() const override { return {minZoom, maxZoom, currentZoom_}; }
  // Where it looks, or is going.
  struct View {
    Vec3 ground{0};
    float zoom = 0;
  };
  View view() const { return {targetGroundPt_, targetZoom_}; }
  // To where it was before it was led there, unless something leads it on in this frame.
  void comeBack(View there, View before);

  // --- what happens
  Event<> CameraDragged;        // by one finger, in this frame
  Event<> CameraTapped;         // with nothing selected
  Event<> CameraMovementEnded;  // a glide has arrived
  Event<> CameraZoomed;
  Event<> EntityTouched;  // a finger has left the island

  // --- settings
  bool followsFingers = true;          // otherwise it only goes where others send it
  float minZoom = 0.35f, maxZoom = 1;  // those of the island
  float minFov = 5, maxFov = 20;       // degrees
  Ref<CameraFocalPoint> focalPoint;    // offsets have the camera's own directions unless it is set
  Ref<SceneObject> listener;           // the ear
  Ref<SceneObject> BoundingCube;       // the player cannot look beyond; found by its name unless set

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;
  void OnAppPaused(bool) override { saveCameraSettings(); }
  void OnAppFocused(bool) override { saveCameraSettings(); }
  void OnAppQuitting() override { saveCameraSettings(); }

 private:
  enum class Bounds { ignore, keep };

  // --- points on the ground
  Vec3 toGround(const Ray& ray, Bounds bounds) const;
  Vec3 pointToGround(Vec3 point, Bounds bounds) const;
  Vec3 screenToGround(Vec2 point, Bounds bounds) const;
  Vec3 defaultGroundPoint() const;
  Vec3 entityPoint() const;
  void resizeBounds() const;
  void placeCamera();

  bool isUsed() const;  // to see something else

  // --- a frame
  bool isTakenOver() const;
  void glide(float delta);
  void followFingers(float delta);
  void beginTouch();
  void pullAtEdges(float delta);
  void endTouch(bool isPinching);
  bool drag(bool isPinching, float delta);
  void pinchOrTurnWheel(bool isPinching);
  void swing(float delta);
  void placeEar();

  Camera& camera() const;
  Vec3 right() const;
  Vec3 forward() const;
  Vec3 islandUp() const;
  float damping() const { return 0.2f * focusSpeedMultiplier_; }

  Ref<Grid> grid_;
  bool isOwn_ = false;  // not a friend's, who may be left already while it is still shown
  Vec3 currentGroundPt_{0}, targetGroundPt_{0}, firstDownGroundPt_{0};
  Vec3 camPosVel_{0};  // the swing after a pan, each second
  Vec3 panSpeed_{0};   // of the ground under the finger, each second
  Damped<Vec3> groundDamping_;
  Damped<float> zoomDamping_;
  Vec3 shake_{0};
  float currentZoom_ = 0.85f, targetZoom_ = 0.85f;
  bool isGliding_ = false;
  float focusSpeedMultiplier_ = 1;

  RoutineHandle goingBack_;

  Ref<UIGameEntity> entityToFollow_;
  Vec2 followOffset_{0};

  Vec2 lastTouchPt_{0};
  float distanceDragged_ = 0;  // pixels
  bool gotTouchDown_ = false, hudTouched_ = false, wasPinching_ = false;
  struct Pinch {
    float zoom;
    Vec2 first, second;
  };
  std::optional<Pinch> pinch_;  // where it began
  float earDistance_ = 0;
  TweenHandle fovTween_;
};

}  // namespace quav
