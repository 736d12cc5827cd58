#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class CameraScroller;
class Label;
class Slider;

// How wide the island's camera looks, tried out at once. The context bar has the buttons that end it;
// whatever else does takes the change back.
class AdjustFOVMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<AdjustFOVMenuScript>& type);

  void Confirm();
  void OnStarted() override;
  void AndroidBackPressed() override { CloseMenu(); }

 protected:
  void Pop() override;

 private:
  int chosen() const;  // degrees
  void UpdateFOVLabel();
  void ValueChanged();

  Ref<Slider> slider_;
  Ref<Label> fovLabel_;
  Ref<CameraScroller> cameraScroller_;
  int initialFOV_ = 0;
  bool isConfirmed_ = false;
};

}  // namespace quav
