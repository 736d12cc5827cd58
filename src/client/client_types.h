#pragma once

namespace quav {

class ComponentTypes;

// What the scenes may hold of the client.
void registerClientTypes(ComponentTypes& types);

}  // namespace quav
