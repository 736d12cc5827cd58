#pragma once

#include "engine/scene/component.h"

namespace quav {

class EntityStatic;

// Says which entry of the catalogue an object in a menu stands for.
class EntityStaticRepresentation : public Component {
 public:
  static void describe(TypeBuilder<EntityStaticRepresentation>& type) { type.base<Component>(); }

  const EntityStatic* entityStatic = nullptr;
};

}  // namespace quav
