#include "model/catalogue/entities/monster_static.h"

#include <fmt/format.h>

#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/xp_table.h"
#include "model/rng.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

std::shared_ptr<MonsterStatic> MonsterStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<MonsterStatic>(dataFormat, json);
}

void MonsterStatic::jsonKeys(JsonKeys& json) {
  WorldEntityStatic::jsonKeys(json);
  json.key("color", chromaticColor, ChromaticColor::Original);
  json.key("coinMultiplier", coinMultiplier, 1);
  json.key("coinMultiplierInt", coinMultiplierInt, 100000);
  json.key("originalMonster", originalMonsterRef, {});
  json.key("beds", beds);
  json.key("xpTable", xpTable, {});
  json.key("rawGenes", genes);
  json.key("defaultNames", defaultNames, {});
  json.key("monsterLikes", monsterLikes, {});
  json.keyUnless("costumeUnlockRequirement", costumeUnlockRequirement, {});
}

void MonsterStatic::describe(TypeBuilder<MonsterStatic>& type) {
  type.base<WorldEntityStatic>();
  type.fields<&MonsterStatic::Egg, &MonsterStatic::AdultIconRef>();
}

std::string MonsterStatic::getDefaultName(RNG& rng) const {
  if (defaultNames.empty()) return Localize_Get(entityName);
  return defaultNames[rng.rand(0, static_cast<std::int32_t>(defaultNames.size()))];
}

std::vector<const MonsterGene*> MonsterStatic::getSortedGenes() const { return inCatalogueOrder(genes); }

std::int32_t MonsterStatic::getGeneCount() const {
  const auto count = static_cast<std::int32_t>(genes.size());
  if (count != 1 || getClientVersion() < clientSince::rareGenesCountForMore) return count;
  const MonsterGene* gene = genes[0].Object();
  if (!gene) return count;
  return gene->isSeasonal   ? tuning().seasonalGeneCount
         : gene->isMythical ? tuning().mythicalGeneCount
                            : count;
}

const MonsterIslandDataStatic* MonsterStatic::getMonsterIslandData(std::int32_t islandId) const {
  if (islandId == IslandStaticDbRef::NullId) return nullptr;
  const auto* island = findDefinition<IslandStatic>(islandId);
  if (!island) throw NotFoundError(fmt::format("the catalogue has no island {}", islandId));
  const auto found = island->monsterIslandDataMap.find(databaseId);
  return found == island->monsterIslandDataMap.end() ? nullptr : &found->second;
}

std::int32_t MonsterStatic::getWidth(std::int32_t islandId) const {
  const auto* here = getMonsterIslandData(islandId);
  return here ? here->Width : width;  // also when it is 0, unlike the height
}

std::int32_t MonsterStatic::getHeight(std::int32_t islandId) const {
  const auto* here = getMonsterIslandData(islandId);
  return here && here->Height != 0 ? here->Height : height;
}

InventoryEntityList MonsterStatic::getCost(std::int32_t islandId) const {
  const auto* here = getMonsterIslandData(islandId);
  return here && !here->cost.empty() ? here->cost : WorldEntityStatic::getCost(islandId);
}

const std::string& MonsterStatic::getDescription(std::int32_t islandId) const {
  const auto* here = getMonsterIslandData(islandId);
  return here && !here->DescriptionId.empty() ? here->DescriptionId : description;
}

std::int32_t MonsterStatic::originalId() const {
  return originalMonsterRef.Id() > 0 ? originalMonsterRef.Id() : getDatabaseID();
}
bool MonsterStatic::MostCommonChromatic() const { return FindMostCommonMonster(originalId()) == this; }
bool MonsterStatic::MostRareChromatic() const { return FindMostRareMonster(originalId()) == this; }

}  // namespace quav
