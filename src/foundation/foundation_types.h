#pragma once

namespace quav {

class ComponentTypes;

void registerFoundationTypes(ComponentTypes& types);

}  // namespace quav
