#pragma once

namespace quav {

class ComponentTypes;

void registerMidiTypes(ComponentTypes& types);

}  // namespace quav
