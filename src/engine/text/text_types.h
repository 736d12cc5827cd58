#pragma once

namespace quav {

class ComponentTypes;

void registerTextTypes(ComponentTypes& types);

}  // namespace quav
