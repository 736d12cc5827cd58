#pragma once

#include "model/catalogue/entities/entity_static.h"

namespace quav {

class AnimData2D;

// A kind of crystal that lies on an island until the player finds it.
class HiddenObjectStatic : public EntityStatic {
 public:
  static std::shared_ptr<HiddenObjectStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<HiddenObjectStatic>(dataFormat, json);
  }
  static void describe(TypeBuilder<HiddenObjectStatic>& type);

  ObjectRef<AnimData2D> Animation;
  TemplateRef TemplateInstance;
};

}  // namespace quav
