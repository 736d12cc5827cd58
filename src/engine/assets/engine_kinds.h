#pragma once

#include "engine/assets/asset_kinds.h"

namespace quav {

class ComponentTypes;

// Whether pictures are unpacked when they are loaded ahead, for frames that players see, or once they are
// needed.
enum class Unpack { ahead, whenNeeded };
// The kinds that the engine itself knows. Templates are made of the component classes in `types`.
void registerEngineKinds(AssetKinds& kinds, const ComponentTypes& types, Unpack pictures = Unpack::ahead);

}  // namespace quav
