#include "engine/animator/animator_types.h"

#include "engine/animator/animator.h"
#include "engine/scene/component_types.h"

namespace quav {

void registerAnimatorTypes(ComponentTypes& types) { types.add<Animator>(); }

}  // namespace quav
