#include "island/landmarks/ui_observatory.h"

#include "commands/star_chart/star_chart.h"
#include "engine/scene/template.h"
#include "island/camera_scroller.h"
#include "island/game_state_manager.h"
#include "island/overlay/notification_icon.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/profile.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"

namespace quav {

void UIObservatory::describe(TypeBuilder<UIObservatory>& type) {
  type.base<UIStructure>();
  type.fields<&UIObservatory::notificationTemplate_, &UIObservatory::dailySpinNotificationTemplate_>();
  type.operation("Gaze", &UIObservatory::Gaze);
}

void UIObservatory::CreateNotificationObject() {
  if (looksLocked()) return UIStructure::CreateNotificationObject();
  const Template* due = hasDailySpin()                       ? dailySpinNotificationTemplate_.get()
                        : getPlayerItem(SpinnerSpinID()) > 0 ? notificationTemplate_.get()
                                                             : nullptr;
  if (notificationIcon() && due == shownNotification_) return;
  DestroyNotification();
  shownNotification_ = due;
  if (!due) return;
  auto& icon = due->copy(scene()).require<NotificationIcon>();
  icon.Init(*this);
  RegisterNotification(icon.object());
}

void UIObservatory::UpdateCraftingProgress() {
  CreateNotificationObject();
  play(notificationIcon() ? "working" : "idle");
}

// It has none, but the camera is about to come near, and whoever gazes comes back to what they saw.
void UIObservatory::DisplayMenu() {
  if (const CameraScroller* camera = CameraScroller::main(scene())) camera->saveCameraSettings();
}

void UIObservatory::Gaze() {
  CameraScroller* camera = CameraScroller::main(scene());
  if (!camera) return;
  HudPort::current().Hide();
  camera->FocusOn(object().transform().worldPosition() + CameraCenterOffset(), camera->minZoom, 3);
  GameStateManager::Instance().LoadZodiacCharts();
}

}  // namespace quav
