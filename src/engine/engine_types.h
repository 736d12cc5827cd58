#pragma once

namespace quav {

class ComponentTypes;

// All component classes of the engine.
void registerEngineTypes(ComponentTypes& types);

}  // namespace quav
