#include "engine/ui/ui_types.h"

#include "engine/scene/component_types.h"
#include "engine/ui/panel.h"
#include "engine/ui/widget.h"

namespace quav {

void registerUiTypes(ComponentTypes& types) {
  types.add<Panel>();
  types.add<Widget>();
}

}  // namespace quav
