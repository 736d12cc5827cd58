#pragma once

#include "engine/ui/panel.h"

namespace quav {

class Camera;

// The top of a flat user interface: a panel as large as the screen, seen by a camera of its own that sees
// nothing else, whatever the layers. One unit of the interface is one unit of the world.
class UiRoot : public Panel {
 public:
  static void describe(TypeBuilder<UiRoot>& type);

  // The height of a screen in units; its width follows from its form. On one that is narrower than that of a
  // tablet everything gets smaller, so that nothing is cut off at the sides.
  int activeHeight() const { return activeHeight_; }
  void setActiveHeight(int height);
  static constexpr float narrowestAspect = 4.0f / 3;
  float pixelSizeAdjustment() const;  // units in a pixel

  // The part of the screen that no notch or rounded corner cuts, in this panel's space.
  Rect safeArea() const;

  Camera& camera() const { return *camera_; }

  void OnCreated() override;
  void OnLateFrame() override;
  void OnBeforeDraw(Camera& camera) override;

 private:
  void fitScreen();

  int activeHeight_ = 720;
  Ref<Camera> camera_;
};

// Covers the safe area of the root above it, for others to be anchored to.
class SafeArea : public Widget {
 public:
  static void describe(TypeBuilder<SafeArea>& type) { type.base<Widget>(); }
  void OnLateFrame() override;
};

}  // namespace quav
