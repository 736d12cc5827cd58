#pragma once

namespace quav {

class ComponentTypes;

void registerTweenTypes(ComponentTypes& types);

}  // namespace quav
