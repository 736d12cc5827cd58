#pragma once

namespace quav {

class AssetKinds;
class ComponentTypes;

void registerAnim2DTypes(ComponentTypes& types);
void registerAnim2DKinds(AssetKinds& kinds);

}  // namespace quav
