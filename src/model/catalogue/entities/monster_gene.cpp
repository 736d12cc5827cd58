#include "model/catalogue/entities/monster_gene.h"

#include <algorithm>

#include "base/containers.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/game_server_state_base.h"

namespace quav {

void MonsterGene::jsonKeys(JsonKeys& json) {
  EntityStatic::jsonKeys(json);
  json.key("seasonal", isSeasonal, false);
  json.key("mythical", isMythical, false);
}

std::vector<const MonsterGene*> inCatalogueOrder(const std::vector<MonsterGeneDbRef>& genes) {
  std::vector<const MonsterGene*> sorted;
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  if (!catalogue) return sorted;
  for (const auto& gene : catalogue->monsterGenes) {
    if (contains(genes, gene->getDatabaseID(), &MonsterGeneDbRef::Id)) {
      sorted.push_back(gene.get());
    }
  }
  return sorted;
}

}  // namespace quav
