#include "ui/menu_types.h"

#include "engine/assets/asset_kinds.h"
#include "engine/scene/component_types.h"
#include "ui/core/android_input_router.h"
#include "ui/core/handle_timeout.h"
#include "ui/core/menu_script.h"
#include "ui/core/menu_template_list.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/notification_script.h"

namespace quav {

void registerMenuTypes(ComponentTypes& types) {
  types.add<AndroidInputRouter>();
  types.add<ConfirmationScript>();
  types.add<HandleTimeout>();
  types.add<MenuColliderPopper>();
  types.add<MenuScript>();
  types.add<NotificationScript>();
  types.add<UIManager>();
}

void registerMenuKinds(AssetKinds& kinds) { kinds.addDescribed<MenuTemplateList>("menu_list"); }

}  // namespace quav
