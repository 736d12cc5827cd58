#pragma once

#include "model/catalogue/entities/world_entity_static.h"

namespace quav {

// What a decoration is for, besides looking nice.
enum class DecorationType : int {
  GENERIC = 0,
  SEASON_1 = 1,
  SEASON_2 = 2,
  SEASON_3 = 3,
  SEASON_4 = 4,
  SEASON_5 = 5,
  WISHINGWELL = 6,
};
constexpr auto enumNames(DecorationType) {
  return std::array{"GENERIC", "SEASON_1", "SEASON_2", "SEASON_3", "SEASON_4", "SEASON_5", "WISHINGWELL"};
}

class DecorationStatic : public WorldEntityStatic {
 public:
  DecorationStatic() : WorldEntityStatic(EntityType::DECORATION) {}
  static std::shared_ptr<DecorationStatic> Create(int dataFormat, const JsonObject& json);
  static void describe(TypeBuilder<DecorationStatic>& type);

  std::vector<const MonsterGene*> getGenes() const { return resolve(genes); }
  std::vector<const MonsterGene*> getSortedGenes() const;  // in the catalogue's order

  TemplateRef InstanceTemplate;
  std::shared_ptr<Sprite> SmallIcon;
  std::vector<MonsterGeneDbRef> genes;
  DecorationType decorationType = DecorationType::GENERIC;
};

}  // namespace quav
