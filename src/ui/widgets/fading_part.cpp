#include "ui/widgets/fading_part.h"

#include "engine/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widget.h"

namespace quav {

void FadingPart::Show(bool visible) {
  constexpr double duration = 0.15;
  constexpr Vec3 small(0.8f, 0.8f, 1), full(1);
  auto& widget = object().require<Widget>();
  fade_.kill();
  growth_.kill();
  if (visible && !object().activeSelf()) {
    object().transform().setScale(small);
    object().setActive(true);
    widget.setAlpha(0);  // a button has just taken its colour
  }
  const auto gone = [this, visible] { object().setActive(visible); };
  Tweens& tweens = engine().tweens();
  fade_ = tweens.to(alphaOf(widget), visible ? 1.0f : 0.0f, {.duration = duration, .onCompleted = gone});
  growth_ = tweens.to(scaleOf(object()), visible ? full : small, {.duration = duration});
}

}  // namespace quav
