// The catalogue as one JSON object: a list for each kind of definition, and the tuning.

#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/catalogue/xp_table.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

class CatalogueReader {
 public:
  CatalogueReader(int dataFormat, const JsonObject& json) : dataFormat_(dataFormat), json_(json) {}

  template <class T, class Store>
  void readAll(const char* key, const Store& store) const {
    for (const JsonObject& one : json_.getJsonArray(key).objects()) store(T::Create(dataFormat_, one));
  }
  template <class T, class Store>
  void readAny(const char* key, const Store& store) const {  // older catalogues lack some kinds
    if (json_.containsKey(key)) readAll<T>(key, store);
  }

 private:
  int dataFormat_;
  const JsonObject& json_;
};

template <class List>
JsonArray written(const List& definitions) {
  JsonArrayBuilder array;
  for (const auto& definition : definitions) array.add(definition->toJson());
  return array.build();
}

}  // namespace

// The order decides which definition has an id that several claim: the last one, but a plain item yields.
GameStaticState::GameStaticState(int dataFormat, const JsonObject& json) {
  const CatalogueReader reader(dataFormat, json);
  const auto item = [&](auto entry) { registerItem(std::move(entry)); };
  const auto itemAnd = [&](auto& table) {
    return [&](auto entry) {
      table.Add(entry);
      registerItem(std::move(entry));
    };
  };
  const auto into = [](auto& table) { return [&](auto definition) { table.Add(std::move(definition)); }; };

  reader.readAll<XPTable>("xpTables", into(xpTables));
  reader.readAll<MonsterGene>("monster_genes", [&](auto gene) {
    monsterGenes.push_back(gene);
    registerItem(std::move(gene));
  });
  reader.readAll<EntityStatic>("items", [&](auto entry) { registerItemLoose(std::move(entry)); });
  reader.readAll<DecorationStatic>("decorations", item);
  reader.readAny<SpinnerBoardStatic>("spinnerBoards", itemAnd(spinnerBoards));
  reader.readAll<MonsterStatic>("monsters", item);
  reader.readAll<LootTableStatic>("loot_tables", itemAnd(lootTables));
  reader.readAll<RecipeStatic>("recipes", itemAnd(recipes));
  reader.readAny<ChromaticFragmentStatic>("fragments", itemAnd(fragments));
  reader.readAll<StructureStatic>("structures", item);
  reader.readAll<IslandStatic>("islands", into(islands));
  offers = Offer::jsonArrayToDict(dataFormat, json.getJsonArray("offers"));
  reader.readAll<QuestStatic>("quests", into(quests));
  reader.readAny<QuestStatic>("achievements", into(achievements));
  reader.readAny<PortraitStatic>("portraits", itemAnd(portraits));
  playerStaticState = createFromJson<PlayerStateStatic>(dataFormat, json.getJsonObject("playerStatic"));
  dailyStaticState = json.containsKey("dailyQuests") ? createFromJson<DailyQuestStaticState>(
                                                           dataFormat, json.getJsonObject("dailyQuests"))
                                                     : std::make_shared<DailyQuestStaticState>();
  linkQuests();
}

void GameStaticState::linkQuests() {
  for (const auto& quest : quests.GetList()) quest->initNext(quests);
  for (const auto& achievement : achievements.GetList()) achievement->initNext(achievements);
}

JsonObject GameStaticState::toJson() const {
  JsonArrayBuilder items, monsters, structures, decorations, boards, fragmentList;
  for (const auto& [id, entry] : itemList()) {
    switch (entry->getType()) {
      case EntityType::GENERIC:
        (dynamic_cast<const ChromaticFragmentStatic*>(entry.get()) ? fragmentList : items)
            .add(entry->toJson());
        break;
      case EntityType::RECIPE:
        items.add(entry->toJson());
        break;  // also in full among the recipes
      case EntityType::MONSTER:
        monsters.add(entry->toJson());
        break;
      case EntityType::DECORATION:
        decorations.add(entry->toJson());
        break;
      case EntityType::SPINNERBOARD:
        boards.add(entry->toJson());
        break;
      default:
        if (isStructure(entry->getType())) structures.add(entry->toJson());
    }
  }
  return JsonObjectBuilder()
      .add("playerStatic", recordBuilder(*playerStaticState))
      .add("items", items)
      .add("monsters", monsters)
      .add("structures", structures)
      .add("decorations", decorations)
      .add("spinnerBoards", boards)
      .add("islands", written(islands.GetList()))
      .add("recipes", written(recipes.GetList()))
      .add("xpTables", written(xpTables.GetList()))
      .add("loot_tables", written(lootTables.GetList()))
      .add("monster_genes", written(monsterGenes))
      .add("quests", written(quests.GetList()))
      .add("achievements", written(achievements.GetList()))
      .add("portraits", written(portraits.GetList()))
      .add("offers", Offer::dictToJsonArray(offers))
      .add("dailyQuests", recordBuilder(*dailyStaticState))
      .add("fragments", fragmentList)
      .build();
}

}  // namespace quav
