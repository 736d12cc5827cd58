#include "engine/ui/ui_types.h"

#include "engine/scene/component_types.h"
#include "engine/ui/centre_on_child.h"
#include "engine/ui/grid_layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/table_layout.h"
#include "engine/ui/widget.h"

namespace quav {

void registerUiTypes(ComponentTypes& types) {
  types.add<CentreOnChild>();
  types.add<GridLayout>();
  types.add<Panel>();
  types.add<ScrollView>();
  types.add<TableLayout>();
  types.add<Widget>();
}

}  // namespace quav
