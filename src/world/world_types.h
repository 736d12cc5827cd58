#pragma once

namespace quav {

class ComponentTypes;

void registerWorldTypes(ComponentTypes& types);

}  // namespace quav
