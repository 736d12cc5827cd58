#pragma once

#include "model/catalogue/entities/entity_static.h"

namespace quav {

// A picture that players can show of themselves. It is never shown in the inventory or the store.
class PortraitStatic : public EntityStatic {
 public:
  PortraitStatic() : EntityStatic(EntityType::PORTRAIT) { inventoryVisible = storeVisible = false; }
  static std::shared_ptr<PortraitStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<PortraitStatic>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<PortraitStatic>& type);

  TextureRef Image;
  EntityStaticDbRef RequiredEntity;  // which unlocks it
};

}  // namespace quav
