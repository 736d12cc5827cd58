#pragma once

#include "engine/scene/component_types.h"

namespace quav {

void registerTweenTypes(ComponentTypes& types);

}  // namespace quav
