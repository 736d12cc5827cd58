#pragma once

#include "model/catalogue/entities/chromatic_color.h"
#include "model/catalogue/entities/world_entity_static.h"

namespace quav {

class MonsterIslandDataStatic;

// A kind of monster. What it looks like, how big it is and what it costs depend on the island.
class MonsterStatic : public WorldEntityStatic {
 public:
  MonsterStatic() : WorldEntityStatic(EntityType::MONSTER) {}
  static std::shared_ptr<MonsterStatic> Create(int dataFormat, const JsonObject& json);
  void jsonKeys(JsonKeys& json) override;
  static void describe(TypeBuilder<MonsterStatic>& type);

  std::string getDefaultName(RNG& rng) const;  // draws only when there are names to choose from

  // --- genes
  std::vector<const MonsterGene*> getGenes() const { return resolve(genes); }
  std::vector<const MonsterGene*> getSortedGenes() const;  // in the catalogue's order
  std::int32_t getGeneCount() const;                       // a single rare gene counts for several

  // --- chromatic variants
  std::int32_t originalId() const;  // its own, unless it is a variant
  // Whether the rift makes nothing more often of the original, or more rarely.
  bool MostCommonChromatic() const;
  bool MostRareChromatic() const;
  bool IsEqualChromatically(const MonsterStatic& other) const {
    return originalMonsterRef == other.originalMonsterRef;
  }

  // --- on an island; -1 is none, and asks for what holds everywhere. Throws when there is no such island.
  const MonsterIslandDataStatic* getMonsterIslandData(std::int32_t islandId) const;
  bool isValidIsland(std::int32_t islandId) const { return getMonsterIslandData(islandId); }
  std::int32_t getWidth(std::int32_t islandId) const override;
  std::int32_t getHeight(std::int32_t islandId) const override;
  InventoryEntityList getCost(std::int32_t islandId) const override;
  const std::string& getDescription(std::int32_t islandId) const;

  std::int32_t beds = 0;
  XPTableDbRef xpTable;
  std::vector<MonsterGeneDbRef> genes;
  ChromaticColor chromaticColor = ChromaticColor::Original;
  float coinMultiplier = 1;
  std::int32_t coinMultiplierInt = 100000;  // in hundred-thousandths
  EntityStaticDbRef originalMonsterRef;     // of which this one is a variant
  std::vector<std::string> defaultNames;
  std::vector<EntityStaticDbRef> monsterLikes;
  EntityStaticDbRef costumeUnlockRequirement;

  std::shared_ptr<Sprite> Egg;
  SpriteRef AdultIconRef;
};

}  // namespace quav
