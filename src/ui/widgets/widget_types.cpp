/*
 * Makes the interface's component classes known to the ComponentTypes registry that the caller
 * passes in, among them the drag and drop parts, the option toggles, the calendar and the
 * followers. Each class is named at compile time as the template argument of add(), which is why
 * their headers are included here. Nothing is kept between calls: whatever is recorded lives in
 * the registry.
 */
#include "ui/widgets/widget_types.h"

#include "engine/scene/component_types.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/draggable_ui_group.h"
#include "ui/dragging/drop_targets.h"
#include "ui/entries/category_tab.h"
#include "ui/entries/info_popup.h"
#include "ui/widgets/alpha_sprites.h"
#include "ui/widgets/fading_part.h"
#include "ui/widgets/fills_screen.h"
#include "ui/widgets/fitted_animation.h"
#include "ui/widgets/followers.h"
#include "ui/widgets/option_toggles.h"
#include "ui/widgets/small_widgets.h"
#include "ui/widgets/sprite_anchors.h"
#include "ui/widgets/ui_calendar.h"

namespace quav {

// Nothing is found by scanning, so a new widget class needs a line of its own here.
void registerWidgetTypes(ComponentTypes& types) {
  types.add<AlphaSpriteRenderer>();
  types.add<CategoryTab>();
  types.add<DraggableUIElement>();
  types.add<DraggableUIGroup>();
  types.add<EntitySpriteAnchors>();
  types.add<FadingPart>();
  types.add<FittedAnimation>();
  types.add<InfoPopup>();
  types.add<ItemDropSlot>();
  types.add<NotificationPrefToggle>();
  types.add<OptionsMuteAmbiance>();
  types.add<OptionsMuteMusic>();
  types.add<OptionsPushNotifications>();
  types.add<OptionsRemoveObstacleConfirm>();
  types.add<PrivacyPolicyButton>();
  types.add<ScaleToScreenWidth>();
  types.add<TitleRibbon>();
  types.add<FillsScreen>();
  types.add<ScrollDraggableElement>();
  types.add<DraggableRow>();
  types.add<SpriteAnchor>();
  types.add<SpriteFrameAnimator>();
  types.add<UICalendar>();
  types.add<UICalendarDay>();
  types.add<UIDropZone>();
  types.add<UIFader>();
  types.add<UIFocusEntity>();
  types.add<UIFollowAnimNode>();
  types.add<UIFollowEntity>();
  types.add<UIFollowPosition>();
  types.add<UIFollowTarget>();
}

}  // namespace quav
