#pragma once

namespace quav {

class ComponentTypes;

void registerDeveloperTypes(ComponentTypes& types);

}  // namespace quav
