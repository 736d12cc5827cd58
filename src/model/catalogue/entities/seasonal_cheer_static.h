#pragma once

#include "model/catalogue/entities/entity_static.h"

namespace quav {

// A cheer of a seasonal event.
class SeasonalCheerStatic : public EntityStatic {
 public:
  static std::shared_ptr<SeasonalCheerStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<SeasonalCheerStatic>(dataFormat, json);
  }
  static void describe(TypeBuilder<SeasonalCheerStatic>& type);

  std::shared_ptr<Sprite> SeasonalGeneIcon;
};

}  // namespace quav
