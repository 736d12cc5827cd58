#include "island/entities/entity_stats.h"

#include <fmt/format.h>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "foundation/util/utils.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "model/rules/space.h"

namespace quav {

std::optional<StatText> statOf(const UIGameEntity& view, Stat stat) {
  const PlayerState& player = *GameServerState::Instance().uiPlayer;
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  const auto* monster = dynamic_cast<const MonsterStatic*>(view.staticData);
  const auto* structure = dynamic_cast<const StructureStatic*>(view.staticData);
  const RecipeStatic* removal =
      structure ? findRecipe(structure->recipeBook, tuning().structureDestroy.Id()) : nullptr;
  switch (stat) {
    case Stat::level:
      if (!view.InstanceItem() || (monster && island != coreIslandId())) return {};
      return StatText{"STAT_TITLE_LEVEL", std::to_string(view.InstanceItem()->getLevel())};
    case Stat::species:
      if (!monster) return {};
      return StatText{"STAT_TITLE_SPECIES", view.EntityName()};
    case Stat::bedsRequired:
      if (!monster || (zodiacIsland() && island == zodiacIsland()->getDatabaseID())) return {};
      return StatText{"STAT_TITLE_BEDS", std::to_string(monster->beds)};
    case Stat::bedsOnIsland:
      return StatText{"STAT_TITLE_BEDS_ON_ISLAND",
                      fmt::format("{}/{}", usedBeds(player, island), bedCount(player, island))};
    case Stat::totalIslandStorage:
      return StatText{"STAT_TITLE_ISLAND_STORAGE",
                      fmt::format("{}/{}", usedBedsAndStorage(player, island),
                                  storageBedCount(player, island) + bedCount(player, island))};
    case Stat::removalCost: {
      if (!removal || removal->requirements.empty()) return {};
      const InventoryEntity& price = *removal->requirements.front();
      return StatText{"STAT_TITLE_REMOVAL_COST", groupedNumber(price.count), price.entity};
    }
    case Stat::removalTime:
      if (!removal) return {};
      return StatText{"STAT_TITLE_REMOVAL_TIME", Utils::FormatTimePXNFormat(removal->baseTime)};
    case Stat::unlockLevel: {
      const bool isObstacle = view.Type() == EntityType::OBSTACLE;
      if (isObstacle && !removal) return {};
      return StatText{"STAT_TITLE_UNLOCK_LEVEL",
                      std::to_string(isObstacle ? removal->level : view.staticData->level)};
    }
  }
  return {};
}

}  // namespace quav
