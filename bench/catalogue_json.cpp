// Reads a catalogue of 5,000 definitions; the other side only parses its text.

#include "compare.h"
#include "json/json_reader.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"

namespace quav {
namespace {

std::string makeCatalogue() {
  GameStaticState catalogue;
  catalogue.playerStaticState = std::make_shared<PlayerStateStatic>();
  catalogue.dailyStaticState = std::make_shared<DailyQuestStaticState>();
  std::int32_t id = 0;
  const auto some = [&](int back) { return std::make_shared<InventoryEntity>(id - back, 10 * back); };
  const auto add = [&](const auto& entry) {
    entry->databaseId = ++id;
    entry->level = id % 40;
    entry->entityName = "DEFINITION_" + std::to_string(id);
    entry->description = entry->entityName + "_DESCRIPTION";
    entry->cost = {some(1), some(2)};
    catalogue.addEntity(entry);
  };
  for (int i = 0; i < 500; ++i) {
    for (int kind = 0; kind < 3; ++kind) add(std::make_shared<EntityStatic>());
    for (int kind = 0; kind < 2; ++kind) add(std::make_shared<DecorationStatic>());
    for (int kind = 0; kind < 3; ++kind) {
      const auto recipe = std::make_shared<RecipeStatic>();
      recipe->requirements = {some(1), some(2), some(3)};
      recipe->rewards = {some(4), some(5)};
      add(recipe);
      catalogue.addRecipe(recipe);
    }
    const auto monster = std::make_shared<MonsterStatic>();
    monster->genes = {MonsterGeneDbRef(1), MonsterGeneDbRef(2)};
    monster->defaultNames = {"ONE", "TWO", "THREE", "FOUR"};
    monster->monsterLikes = {EntityStaticDbRef(1), EntityStaticDbRef(2), EntityStaticDbRef(3)};
    add(monster);
    const auto structure = std::make_shared<StructureStatic>();
    for (int i = 1; i < 10; ++i) structure->recipeBook.recipes.emplace_back(id - i);
    add(structure);
  }
  return catalogue.toJson().ToString();
}

}  // namespace
}  // namespace quav

int main() {
  using namespace quav;
  const std::string text = makeCatalogue();
  // Definitions live as long as the process. Nothing else is freed either, because the holes between them
  // would slow down every further round, and the game reads its catalogue once.
  std::vector<Value> kept;
  std::vector<std::unique_ptr<GameStaticState>> catalogues;
  compare(
      "read a catalogue", 9,
      [&] {
        kept.push_back(JsonSerializer::Decode(text));
        catalogues.push_back(std::make_unique<GameStaticState>(-1, JsonObject(kept.back())));
      },
      [&] { kept.push_back(JsonSerializer::Decode(text)); });
}
