#pragma once

#include "model/catalogue/entities/chromatic_color.h"
#include "model/catalogue/entities/entity_static.h"

namespace quav {

// A piece of a monster's coloured variant.
class ChromaticFragmentStatic : public EntityStatic {
 public:
  static std::shared_ptr<ChromaticFragmentStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<ChromaticFragmentStatic>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<ChromaticFragmentStatic>& type) { type.base<EntityStatic>(); }

  ChromaticColor fragmentColor = ChromaticColor::Original;
};

}  // namespace quav
