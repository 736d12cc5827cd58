#pragma once

namespace quav {

class ComponentTypes;

void registerUiTypes(ComponentTypes& types);

}  // namespace quav
