#pragma once

#include "model/catalogue/entities/entity_static.h"

namespace quav {

// What monsters are made of.
class MonsterGene : public EntityStatic {
 public:
  static std::shared_ptr<MonsterGene> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<MonsterGene>(dataFormat, json);
  }
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<MonsterGene>& type) { type.base<EntityStatic>(); }

  bool isSeasonal = false;
  bool isMythical = false;
};

// Those of the genes that the catalogue has, in its order.
std::vector<const MonsterGene*> inCatalogueOrder(const std::vector<MonsterGeneDbRef>& genes);

}  // namespace quav
