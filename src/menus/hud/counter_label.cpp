#include "menus/hud/counter_label.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/text/label.h"

namespace quav {

void CounterLabel::countTo(std::int64_t value) {
  tween_.kill();
  const double duration = std::clamp(static_cast<double>(value) / 500, 0.1, 1.0);
  Label& label = object().require<Label>();
  const auto shown = [&label] {
    return readNumber<std::int64_t>(label.text(), NumberStyle::real, Culture::current()).value_or(0);
  };
  const auto show = [&label](std::int64_t now) { label.setText(groupedNumber(now)); };
  tween_ =
      engine().tweens().to(TweenTarget<std::int64_t>{label, shown, show}, value,
                           {.duration = duration, .curve = duration < 0.25 ? Ease::linear : Ease::quadOut});
}

}  // namespace quav
