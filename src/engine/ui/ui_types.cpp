#include "engine/ui/ui_types.h"

#include "engine/scene/component_types.h"
#include "engine/ui/button.h"
#include "engine/ui/event_camera.h"
#include "engine/ui/layout/grid_layout.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scrolling/centre_on_child.h"
#include "engine/ui/scrolling/drag_scroll.h"
#include "engine/ui/scrolling/scroll_bar.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/texture_widget.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_root.h"
#include "engine/ui/widget.h"
#include "engine/ui/widget_collider.h"

namespace quav {

void registerUiTypes(ComponentTypes& types) {
  types.add<Button>();
  types.add<CentreOnChild>();
  types.add<DragScroll>();
  types.add<EventCamera>();
  types.add<GridLayout>();
  types.add<Panel>();
  types.add<PlaySound>();
  types.add<ProgressBar>();
  types.add<SafeArea>();
  types.add<ScrollBar>();
  types.add<ScrollView>();
  types.add<Slider>();
  types.add<SpriteWidget>();
  types.add<TableLayout>();
  types.add<TextureWidget>();
  types.add<Toggle>();
  types.add<UiRoot>();
  types.add<Widget>();
  types.add<WidgetCollider>();
}

}  // namespace quav
