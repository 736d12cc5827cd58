// That every kind of definition reads back what it writes, and what its optional keys default to.

#include "model/catalogue/achievement_static.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/entities/time_stamp_static.h"
#include "model/catalogue/entities/token_static.h"
#include "model/catalogue/recipes/loot_bag_static.h"
#include "model/catalogue/recipes/loot_table_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/catalogue/xp_table.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

// Reads the text as a T and writes it out again. Each instantiation has the same signature, so
// definitions of unrelated types can share one table of function pointers.
template <class T>
std::string rewritten(const std::string& text) {
  return createFromJson<T>(-1, readJson(text))->toJson().ToString();
}

// Left without its closing brace: each case appends its own keys and then closes the object.
const std::string entry = std::string(entryKeys);
// Must stay below entry, because globals in one file are initialised in the order they are
// defined.
const std::string worldEntry = entry + R"(, "size_x":2, "size_y":3, "build_time":60)";

TEST(Definitions, ReadBackWhatTheyWrite) {
  struct Case {
    std::string (*rewrite)(const std::string&);
    std::string text;
  };
  // Some values are chosen to catch losses: the duration 5000000000 does not fit in 32 bits, and
  // the override pairs start with 9 before 2, so sorting them would change the output.
  const Case cases[] = {
      {rewritten<MonsterGene>, entry + R"(, "seasonal":true, "mythical":true})"},
      {rewritten<MonsterStatic>,
       worldEntry +
           R"(, "color":99, "coinMultiplier":1.5, "coinMultiplierInt":150000, "originalMonster":4, )"
           R"("beds":2, "xpTable":5, "rawGenes":[1, 2], "defaultNames":["A", "B"], "monsterLikes":[5, 7], )"
           R"("costumeUnlockRequirement":8})"},
      {rewritten<StructureStatic>,
       worldEntry + R"(, "base_slots":1, "max_slots":2, "max_level":3, "max_per_island":4, "speed_table":5, )"
                    R"("multiples_table":6, "recipes":[11, 12], "upgrade_recipe":13})"},
      {rewritten<DecorationStatic>, worldEntry + "}"},
      {rewritten<RecipeStatic>,
       entry + R"(, "base_time":30, "requirements":[[1, 2]], "rewards":[[3, 4]], "rewardable":true})"},
      {rewritten<LootTableStatic>, entry + R"(, "items":[[1, 10], [2, 30]]})"},
      {rewritten<LootBagStatic>,
       entry +
           R"(, "items":[{"entity":0, "count":1, "level":2, "slots":3, "island":4, "flags":5, "contents":)" +
           entry +
           R"(, "items":[], "table":[], "assetName":"inner"}}], "table":[{"entity":9, "count":1, "level":1, )"
           R"("slots":1, "island":0, "flags":8, "probability":50, "maxCount":3}], "assetName":"outer"})"},
      {rewritten<ChromaticFragmentStatic>, entry + R"(, "color":3})"},
      {rewritten<TokenStatic>, entry + R"(, "max_count":3, "duration":5000000000, "timeStamp":2})"},
      {rewritten<TimeStampStatic>, R"({"database_id":5})"},
      {rewritten<XPTable>,
       R"({"staticId":1, "offset":2, "exponent":3, "base":4, "scale":5, "override":[[9, 1], [2, 7]]})"},
  };
  const TestCatalogue catalogue;
  for (const Case& one : cases) {
    // The expected text equals the input except for the nested loot bag, whose item is read with
    // entity 0 and written with entity 7. The 10 replaced characters are exactly the key, its
    // quotes, the colon and the digit.
    std::string expected = one.text;
    // A bag that stands in another keeps its id there.
    if (const auto inner = expected.find(R"("entity":0)"); inner != expected.npos)
      expected.replace(inner, 10, R"("entity":7)");
    // The comparison is on raw text, so key order, spacing and number format have to match as well
    // as the values.
    EXPECT_EQ(one.rewrite(one.text), expected);
  }
}

TEST(Definitions, OptionalKeysHaveTheirDefaults) {
  // Another open object; each use below adds the one further key its type needs and closes it.
  const std::string required = R"({"cost":[], "inventory":true, "store":true, "orders":false)";

  const auto monster = MonsterStatic::Create(-1, readJson(required + R"(, "rawGenes":[]})"));
  EXPECT_EQ(monster->chromaticColor, ChromaticColor::Original);
  EXPECT_EQ(monster->coinMultiplier, 1);
  // The integer multiplier is on a scale of 100000: the default 1 goes with 100000, as 1.5 goes
  // with 150000 in the table above.
  EXPECT_EQ(monster->coinMultiplierInt, 100000);
  EXPECT_EQ(monster->originalMonsterRef.Id(), 0);
  EXPECT_EQ(monster->width, 0);  // not the 1 of a new entry
  // A requirement that was not read is left out on writing, not written as a default.
  EXPECT_FALSE(monster->toJson().containsKey("costumeUnlockRequirement"));

  const auto structure = StructureStatic::Create(-1, readJson(required + R"(, "recipes":[]})"));
  EXPECT_EQ(structure->maxPerIsland, 0);
  // Without an upgrade_recipe key there is no upgrade, and asking for its items gives an empty
  // list instead of failing.
  EXPECT_FALSE(structure->canUpgrade());
  EXPECT_TRUE(structure->structureUpgradeItems().empty());

  const auto portrait = PortraitStatic::Create(-1, readJson(required + R"(, "required_entity":5})"));
  EXPECT_EQ(portrait->RequiredEntity.Id(), 5);
  // The portrait is hidden in both places even though the JSON says true for inventory and store.
  EXPECT_FALSE(portrait->inventoryVisible);
  EXPECT_FALSE(portrait->storeVisible);
}

TEST(Definitions, WithoutTheirListsTheyCannotBeRead) {
  // The shared keys are all present, so the throws come from each type's own lists. For monsters
  // and structures, the test above shows that adding an empty rawGenes or recipes is enough to
  // make reading succeed.
  const JsonObject json = readJson(R"({"cost":[], "inventory":true, "store":true, "orders":false})");
  EXPECT_THROW(MonsterStatic::Create(-1, json), NullAccessError);
  EXPECT_THROW(StructureStatic::Create(-1, json), NullAccessError);
  EXPECT_THROW(RecipeStatic::Create(-1, json), NullAccessError);
  EXPECT_THROW(LootTableStatic::Create(-1, json), NullAccessError);
  EXPECT_THROW(LootBagStatic::Create(-1, json), NullAccessError);
}

// These objects are default constructed, so the flag shown is the starting value of each type and
// not one read from the orders key.
TEST(Definitions, OnlyPlainEntriesStartAmongOrders) {
  EXPECT_TRUE(EntityStatic().includeInOrders);
  EXPECT_TRUE(MonsterGene().includeInOrders);
  EXPECT_FALSE(RecipeStatic().includeInOrders);
  EXPECT_FALSE(MonsterStatic().includeInOrders);
}

TEST(Definitions, TakeTheirLooksFromContent) {
  DecorationStatic decoration;
  FieldContext context;
  // Sets a field by its content name through the type's reflection data. A failed ASSERT_NE leaves
  // just this lambda, so the test body carries on after an unknown name.
  const auto set = [&](const char* name, Value value) {
    const Type::Field* field = typeOf<DecorationStatic>().findField(name);
    ASSERT_NE(field, nullptr) << name;
    field->set(*field, &decoration, value, context);
  };
  set("IconRef", "@icons|palm");
  set("additionalDescription", List{"MORE"});
  set("genes", List{3, 4});
  set("decorationType", "WISHINGWELL");
  decoration.description = "PALM";
  // The leading @ marks a reference and is not part of the stored guid.
  EXPECT_EQ(decoration.IconRef.guid, "icons|palm");
  // The additional text follows the description after a blank line.
  EXPECT_EQ(decoration.GetCompleteDescription(), "PALM\n\nMORE");
  EXPECT_EQ(decoration.genes.at(1).Id(), 4);
  // Enum fields are given by the name of the value, here as a string.
  EXPECT_EQ(decoration.decorationType, DecorationType::WISHINGWELL);
}

TEST(Achievement, KeepsItsPlatform) {
  const auto achievement =
      createFromJson<AchievementStatic>(-1, readJson(R"({"platform":1, "achievement_id":"x"})"));
  EXPECT_EQ(achievement->platforms, PlatformEnum::Google);
  // The platform was read from the number 1 into an enum and must go back out as the same number,
  // not as a name.
  EXPECT_EQ(recordBuilder(*achievement).build().ToString(), R"({"platform":1, "achievement_id":"x"})");
}

}  // namespace
}  // namespace quav
