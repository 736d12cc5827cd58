#pragma once

namespace quav {

class Assets;

// All classes that the game's templates may name, and all kinds of assets, besides the engine's own.
void registerGameTypes(Assets& assets);

}  // namespace quav
