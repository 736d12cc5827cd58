#pragma once

namespace quav {

class ComponentTypes;

void registerIslandTypes(ComponentTypes& types);

}  // namespace quav
