#pragma once

namespace quav {

class ComponentTypes;

// All classes that the game's templates may name, besides the engine's own.
void registerGameTypes(ComponentTypes& types);

}  // namespace quav
