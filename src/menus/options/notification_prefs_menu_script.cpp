#include "menus/options/notification_prefs_menu_script.h"

#include "client/local/player_options.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "ui/widgets/option_toggles.h"

namespace quav {

void NotificationPrefsMenuScript::describe(TypeBuilder<NotificationPrefsMenuScript>& type) {
  type.base<OptionPageScript>();
  type.needs<&NotificationPrefsMenuScript::grid_,
             &NotificationPrefsMenuScript::notificationPrefToggleTemplate_>();
}

void NotificationPrefsMenuScript::Init() {
  OptionPageScript::Init();
  for (const char* key : PlayerOptions::NotificationKeys) {
    notificationPrefToggleTemplate_->copy(scene(), &grid_->object())
        .require<NotificationPrefToggle>()
        .Init(key);
  }
  grid_->reposition();
}

}  // namespace quav
