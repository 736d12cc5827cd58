#pragma once

namespace quav {

class AssetKinds;
class ComponentTypes;

// All that content can name of what the player sees: animations, music, picking, the stage.
void registerMediaTypes(ComponentTypes& types);
void registerMediaKinds(AssetKinds& kinds);

}  // namespace quav
