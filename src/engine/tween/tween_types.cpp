#include "engine/tween/tween_types.h"

#include "engine/scene/component_types.h"
#include "engine/tween/attached_tween.h"

namespace quav {

void registerTweenTypes(ComponentTypes& types) {
  types.add<TweenPosition>();
  types.add<TweenScale>();
  types.add<TweenRotation>();
  types.add<TweenAlpha>();
  types.add<TweenColor>();
  types.add<TweenSize>();
}

}  // namespace quav
