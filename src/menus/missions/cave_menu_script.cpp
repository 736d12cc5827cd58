#include "menus/missions/cave_menu_script.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "commands/entities/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/exploring/missions.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "menus/monsters/monster_card.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {
namespace {

bool isSeasonal(const Monster& monster) { return tuning().isSeasonalMonster(monster.staticData.Id()); }

// Whether the recipe may give an essence of the season.
bool givesSeasonalEssence(const RecipeStatic& recipe, const Offer& offer) {
  return std::ranges::any_of(recipe.rewards, [&](const InventoryEntityPtr& reward) {
    const auto* table = dynamic_cast<const LootTableStatic*>(reward->entity.Object());
    return table && std::ranges::any_of(table->items, [&](const LootItemStatic& row) {
             return row.entity && tuning().isSeasonalEssence(row.entity.Id()) &&
                    isWithinReach(*row.entity, &offer);
           });
  });
}

}  // namespace

void CaveMenuScript::Populate() {
  auto monsters = getPlayerMonsters(*GameServerState::Instance().activePlayer,
                                    GameStateManager::Instance().GetCurrentIslandId());
  std::erase_if(monsters,
                [](const MonsterPtr& monster) { return !monster->getMonsterStatic() || monster->isBusy(); });
  std::ranges::stable_sort(monsters, std::greater(),
                           [this](const MonsterPtr& monster) { return getMonsterSortValue(*monster); });
  for (const MonsterPtr& monster : monsters) {
    auto& card = addEntry(*grid_).require<MonsterCard>();
    card.object().setName(monster->getMonsterStatic()->entityName + "-" + monster->name);
    card.Show(*monster);
    letDrag(card.object(), *card.object().getInChildren<DraggableUIElement>(), monster->instanceId);
  }
}

int CaveMenuScript::getMonsterSortValue(const Monster& monster) const {
  constexpr int best = 10;
  const std::int32_t genes = monster.getMonsterStatic()->getGeneCount();
  if (isSeasonal(monster)) {
    const RecipeStatic* find = findCaveGeneRecipe(*target->require<UIGameEntity>().InstanceItem(), monster);
    const auto command = commandFor(monster.instanceId);
    GameServerState::Instance().applyBestOffer(*command);
    return find && givesSeasonalEssence(*find, command->offer()) ? best : 2 * genes;
  }
  return tuning().isMythicalMonster(monster.staticData.Id()) ? 2 * genes : 2 * genes - 1;
}

std::shared_ptr<ServerCommand> CaveMenuScript::commandFor(std::int32_t monsterId) const {
  return GameServerState::Instance().command<GameExploreCave>(structureId(), monsterId);
}

// Nobody can please a favourite that is away: another one takes its place. Nor do its coins wait: they begin
// anew when it is back.
void CaveMenuScript::begun(std::int32_t monsterId) {
  act<GameEntityCollect>({.source = target, .showsError = false}, monsterId);
  GameServerState& game = GameServerState::Instance();
  const MonsterPtr explorer = findMonster(*game.activePlayer, monsterId);
  if (explorer && explorer->getFavorite())
    game.tryCommand(game.command<GameEntityRefreshFavorite>(monsterId));
}

// What goes with its genes is a matter of luck only for monsters of a season; all others surely find it.
MissionMenuScript::Mission CaveMenuScript::missionWith(std::int32_t monsterId) const {
  const GameServerState& game = GameServerState::Instance();
  const MonsterPtr monster = findMonster(*game.activePlayer, monsterId);
  const WorldEntityPtr& cave = target->require<UIGameEntity>().InstanceItem();
  const RecipeStatic* depth = monster && cave ? findCaveRecipe(*cave, *monster) : nullptr;
  if (!depth) return {};
  const auto command = commandFor(monsterId);
  game.applyBestOffer(*command);
  Mission mission{.rewards = {}, .seconds = depth->baseTime, .level = depth->level};
  const auto add = [&](const RecipeStatic& recipe) {
    const auto odds = lootOdds(recipe, &command->offer(), isSeasonal(*monster));
    mission.rewards.insert(mission.rewards.end(), odds.begin(), odds.end());
  };
  const RecipeStatic* find = findCaveGeneRecipe(*cave, *monster);
  if (find) mission.rewards = sureFinds(*find);
  if (find && isSeasonal(*monster)) add(*find);
  add(*depth);
  return mission;
}

}  // namespace quav
