#include "tools/developer/touch_areas.h"

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/play/onlooker.h"
#include "engine/scene/scene.h"
#include "engine/ui/ui_root.h"

namespace quav {

void TouchAreas::fill(Quads& quads) {
  const UiRoot& root = *object().getInParents<UiRoot>();
  const float unit = root.pixelSizeAdjustment(), line = 2;
  const Vec2 middle = Vec2(engine().input().screen().size) / 2.0f;
  const Onlooker eyes(engine());
  for (const Collider* collider : scene().all<Collider>()) {
    if (!collider->enabled() || collider->object().isBelow(root.object())) continue;
    const Onlooker::Sight sight = eyes.look(collider->object());
    if (!sight.hidden.empty()) continue;
    const Rect area{(sight.area.x - middle.x) * unit, (sight.area.y - middle.y) * unit,
                    sight.area.width * unit, sight.area.height * unit};
    quads.add({area.x, area.y, area.width, line}, {}, color());
    quads.add({area.x, area.top() - line, area.width, line}, {}, color());
    quads.add({area.x, area.y, line, area.height}, {}, color());
    quads.add({area.right() - line, area.y, line, area.height}, {}, color());
  }
}

}  // namespace quav
