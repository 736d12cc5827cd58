#pragma once

namespace quav {

class AssetKinds;
class ComponentTypes;

// All that content can name of what the player sees: animations, music, picking, the stage.
void registerViewTypes(ComponentTypes& types);
void registerViewKinds(AssetKinds& kinds);

}  // namespace quav
