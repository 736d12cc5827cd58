#include "island/entities/ui_fog.h"

#include "engine/scene/template.h"
#include "island/entities/ui_entity_manager.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/islands/grid_static.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"

namespace quav {

void UIFog::describe(TypeBuilder<UIFog>& type) {
  type.base<UIGameEntity>();
  type.fields<&UIFog::owner_, &UIFog::unlockText_, &UIFog::chunk_>();
}

// It lies there at once, and does not grow.
void UIFog::OnStarted() {
  grid = object().getInParents<Grid>();
  UIEntityManager::Instance()->Add(*this);
}

void UIFog::Select() {
  if (AllowTouch) DisplayMenu();
}

void UIFog::DisplayMenu() {
  if (notificationScript_) return Deselect();
  const auto menus = UIManager::Instance();
  notificationScript_ =
      menus ? menus->PushMenu<NotificationIslandUnlock>("menu_popup_notification_new") : nullptr;
  if (!notificationScript_) return;
  ActiveMenu = notificationScript_->object();
  notificationScript_->target = object();
  notificationScript_->NotificationDismissed.subscribe(
      this, [this](NotificationScript&) { IsSelected() ? grid->DeselectEntity() : Deselect(); });
  HudPort::current().setUsable(false);
  notificationScript_->Init();
  std::string text = VykLocalization::getString(unlockText_);
  if (chunk_ && chunk_->GridData)
    text = filled(text, {{"{LEVEL}", std::to_string(chunk_->GridData->UnlockAtLevel)}});
  notificationScript_->SetText(text);
  notificationScript_->SetBackground(owner_);
}

void UIFog::Deselect() {
  if (!notificationScript_) return;
  notificationScript_ = nullptr;
  UIGameEntity::Deselect();
  HudPort::current().setUsable(true);
}

}  // namespace quav
