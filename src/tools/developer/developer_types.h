#pragma once

namespace quav {

class ComponentTypes;

// Also makes plays understand `give`.
void registerDeveloperTypes(ComponentTypes& types);

}  // namespace quav
