#pragma once

namespace quav {

class ComponentTypes;

void registerAnimatorTypes(ComponentTypes& types);

}  // namespace quav
