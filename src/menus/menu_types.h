#pragma once

namespace quav {

class AssetKinds;
class ComponentTypes;

void registerMenuTypes(ComponentTypes& types);
void registerMenuKinds(AssetKinds& kinds);

}  // namespace quav
