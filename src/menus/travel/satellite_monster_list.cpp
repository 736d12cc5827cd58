#include "menus/travel/satellite_monster_list.h"

#include <algorithm>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "localization/vyk_localization.h"
#include "menus/travel/satellite_monster_name_entry.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// -1 when it is not there.
template <class List>
std::int32_t placeIn(const List& ids, std::int32_t id) {
  const auto found = std::ranges::find_if(ids, [id](const auto& one) {
    if constexpr (std::is_integral_v<std::remove_cvref_t<decltype(one)>>) {
      return one == id;
    } else {
      return one.Id() == id;
    }
  });
  return found == ids.end() ? -1 : static_cast<std::int32_t>(found - ids.begin());
}

void sortAsListed(std::vector<const MonsterStatic*>& monsters, const IslandStatic& island) {
  const auto rank = [&](const MonsterStatic* monster) {
    return island.monsterSort.empty() ? SatelliteMonsterList::GenerateSortValue(*monster)
                                      : placeIn(island.monsterSort, monster->databaseId);
  };
  std::ranges::stable_sort(monsters, {}, rank);
}

}  // namespace

void SatelliteMonsterList::describe(TypeBuilder<SatelliteMonsterList>& type) {
  type.base<Component>();
  type.needs<&SatelliteMonsterList::islandTitle_, &SatelliteMonsterList::monsterGrid_,
             &SatelliteMonsterList::scrollView_, &SatelliteMonsterList::monsterNameEntryTemplate_>();
}

void SatelliteMonsterList::Init(std::int32_t islandId) {
  if (populateCo_.running() || !monsterGrid_->object().children().empty()) return;
  const auto* island = findDefinition<IslandStatic>(islandId);
  if (!island) return;
  islandTitle_->setText(VykLocalization::getString(island->islandName) + " - " +
                        GameServerState::Instance().local->OwnedOfTotalMonsterString(islandId));
  populateCo_ = startRoutine(Populate(islandId));
}

std::vector<const MonsterStatic*> SatelliteMonsterList::PlacableMonstersForIsland(std::int32_t islandId) {
  std::vector<const MonsterStatic*> monsters;
  for (const auto& [id, entry] : GameServerState::Instance().getStaticData()->itemList()) {
    const auto* monster = dynamic_cast<const MonsterStatic*>(entry.get());
    if (!monster || !monster->isValidIsland(islandId)) continue;
    const bool isOriginal = monster->chromaticColor == ChromaticColor::Original;
    if (isOriginal || monster->MostCommonChromatic()) monsters.push_back(monster);
  }
  return monsters;
}

std::int32_t SatelliteMonsterList::GenerateSortValue(const MonsterStatic& monster) {
  const bool isOriginal = monster.chromaticColor == ChromaticColor::Original;
  const auto* base =
      isOriginal ? &monster : dynamic_cast<const MonsterStatic*>(monster.originalMonsterRef.Object());
  std::uint32_t value = 0;
  if (base) {
    value = static_cast<std::uint32_t>(base->getGeneCount()) << 27;
    if (tuning().isMythicalMonster(base->databaseId)) {
      value += static_cast<std::uint32_t>(placeIn(tuning().mythicalMonsters, base->databaseId));
    } else if (tuning().isSeasonalMonster(base->databaseId)) {
      value += static_cast<std::uint32_t>(placeIn(tuning().seasonalMonsters, base->databaseId));
    } else {
      std::uint32_t shift = 21;
      for (const MonsterGene* gene : base->getSortedGenes()) {
        const std::int32_t place = GameServerState::Instance().getStaticData()->geneIndex(gene->databaseId);
        value += static_cast<std::uint32_t>(place) << (shift & 31);
        shift -= 4;
      }
    }
  }
  return static_cast<std::int32_t>(value + !isOriginal);
}

Routine<> SatelliteMonsterList::Populate(std::int32_t islandId) {
  const GameServerState& game = GameServerState::Instance();
  std::vector<const MonsterStatic*> owned;
  if (game.uiPlayer->hasIsland(islandId)) owned = game.uiPlayer->getCollectedMonsters(islandId);
  auto monsters = PlacableMonstersForIsland(islandId);
  sortAsListed(monsters, *findDefinition<IslandStatic>(islandId));

  WorkBudget budget;
  for (const MonsterStatic* monster : monsters) {
    if (!monster->Egg) continue;
    const bool isOriginal = monster->chromaticColor == ChromaticColor::Original;
    std::vector<ChromaticColor> colours;
    for (const MonsterStatic* one : owned) {
      if (!isOriginal && one->chromaticColor != ChromaticColor::Original &&
          monster->IsEqualChromatically(*one)) {
        colours.push_back(one->chromaticColor);
      }
    }
    const bool isOwned = isOriginal ? contains(owned, monster) : !colours.empty();
    // Nobody is told of colours that they have never seen.
    if (!isOriginal && !isOwned &&
        !game.local->IsChromaticsSeen(islandId, monster->originalMonsterRef.Id())) {
      continue;
    }
    auto& entry = monsterNameEntryTemplate_->copy(scene(), &monsterGrid_->object())
                      .require<SatelliteMonsterNameEntry>();
    entry.Init(*monster, isOwned, islandId, std::move(colours));
    monsterGrid_->reposition();
    co_await budget;
  }
  scrollView_->resetPosition();
}

}  // namespace quav
