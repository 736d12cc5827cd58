#include "ui/widgets/fading_part.h"

#include "engine/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widget.h"

namespace quav {

void FadingPart::Show(bool visible) {
  auto& widget = object().require<Widget>();
  fade_.kill();
  if (visible && !object().activeSelf()) {
    widget.setAlpha(0);
    object().setActive(true);
  }
  const auto gone = [this, visible] { object().setActive(visible); };
  fade_ =
      engine().tweens().to(alphaOf(widget), visible ? 1.0f : 0.0f, {.duration = 0.15, .onCompleted = gone});
}

}  // namespace quav
