#pragma once

namespace quav {

class AssetKinds;
class ComponentTypes;

void registerTutorialTypes(ComponentTypes& types);
void registerTutorialKinds(AssetKinds& kinds);

}  // namespace quav
