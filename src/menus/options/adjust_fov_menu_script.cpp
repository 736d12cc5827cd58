#include "menus/options/adjust_fov_menu_script.h"

#include <cmath>

#include "client/local/player_options.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/slider.h"
#include "island/camera_scroller.h"
#include "localization/vyk_localization.h"
#include "ui/core/hud_port.h"

namespace quav {

void AdjustFOVMenuScript::describe(TypeBuilder<AdjustFOVMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&AdjustFOVMenuScript::slider_, &AdjustFOVMenuScript::fovLabel_>();
  type.operation("ConfirmFieldOfView", &AdjustFOVMenuScript::Confirm);
  type.operation("CancelFieldOfView", &AdjustFOVMenuScript::CloseMenu);
}

void AdjustFOVMenuScript::OnStarted() {
  MenuScript::OnStarted();
  cameraScroller_ = CameraScroller::main(scene());
  if (!cameraScroller_) return CloseMenu();
  const CameraScroller& camera = *cameraScroller_;
  initialFOV_ = playerOptions().fieldOfView;
  slider_->setSteps(static_cast<int>(camera.maxFov - camera.minFov) + 1);
  slider_->setValue((static_cast<float>(initialFOV_) - camera.maxFov) / (camera.minFov - camera.maxFov));
  slider_->changed.subscribe(this, [this](float) { ValueChanged(); });
  UpdateFOVLabel();
}

// To the right the island comes closer.
int AdjustFOVMenuScript::chosen() const {
  const CameraScroller& camera = *cameraScroller_;
  return static_cast<int>(std::lround(camera.maxFov + (camera.minFov - camera.maxFov) * slider_->value()));
}

void AdjustFOVMenuScript::UpdateFOVLabel() {
  fovLabel_->setText(fmt::format("{}: {}", VykLocalization::getString("LABEL_FIELD_OF_VIEW"), chosen()));
}

void AdjustFOVMenuScript::ValueChanged() {
  if (!cameraScroller_) return;
  UpdateFOVLabel();
  cameraScroller_->SetFOV(static_cast<float>(chosen()));
}

void AdjustFOVMenuScript::Confirm() {
  isConfirmed_ = true;
  if (cameraScroller_) playerOptions().SetFieldOfView(chosen());
  CloseMenu();
}

void AdjustFOVMenuScript::Pop() {
  MenuScript::Pop();
  if (!isConfirmed_ && cameraScroller_) cameraScroller_->FOVTo(static_cast<float>(initialFOV_));
  HudPort::current().ShowDefault();
}

}  // namespace quav
