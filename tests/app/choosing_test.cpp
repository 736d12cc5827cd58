#include <algorithm>
#include <limits>

#include "app/game_fixture.h"
#include "base/merge_sort.h"
#include "engine/ui/slider.h"
#include "menus/store/shop_items.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "ui/choosing/inventory_panel_script.h"
#include "ui/choosing/item_quantity_selector.h"
#include "ui/choosing/item_quantity_slider.h"
#include "ui/choosing/long_list.h"

namespace quav {
namespace {

// What players choose from, over menus without an island.
class ChoosingTest : public MenuFixture {
 public:
  SceneObject& show(const char* source) {
    return engine.assets().find<Template>(source)->copy(engine.scene(), &ui->object());
  }
};

TEST_F(ChoosingTest, ASliderPicksWholeNumbers) {
  SceneObject& object = show("ui/quantity_slider");
  auto& picker = object.require<ItemQuantitySlider>();
  auto& slider = *object.getInChildren<Slider>();
  picker.Init(0, 19);
  EXPECT_EQ(slider.steps(), 20);
  picker.Init(0, 21);
  EXPECT_EQ(slider.steps(), 0);
  int told = 0;
  picker.QuantityChanged.subscribe(&picker, [&](int count) { told = count; });
  slider.setValue(0.5f);
  EXPECT_EQ(picker.Count(), 10);  // halves go to the even one
  EXPECT_EQ(told, 10);
  picker.Init(5, 5);
  slider.setValue(0.7f);
  EXPECT_EQ(picker.Count(), 5);

  SceneObject& field = show("ui/quantity_selector");
  auto& selector = field.require<ItemQuantitySelector>();
  selector.Init(*findDefinition<EntityStatic>(CoinsID()));
  selector.SetRange(1, 24);
  field.getInChildren<Slider>(Inactive::include)->setValue(0.5f);
  EXPECT_EQ(selector.Count(), 12);

  // Where only a part can be had, the track is as much shorter.
  SceneObject& narrow = show("ui/bound_quantity_slider");
  auto& bound = narrow.require<BoundItemQuantitySlider>();
  bound.Init(0, 100);
  bound.ApplyBounds(20, 60);
  EXPECT_EQ(bound.Count(), 40);
  EXPECT_EQ(narrow.find("Slider")->require<Widget>().width(), narrow.require<Widget>().width() * 2 / 5);
  bound.ApplyBounds(60, 20);
  EXPECT_EQ(bound.Count(), 60);

  // A server may have said anything.
  constexpr int low = std::numeric_limits<int>::min(), high = std::numeric_limits<int>::max();
  picker.Init(low, high);
  picker.ToEnd();
  EXPECT_EQ(picker.Count(), high);
  picker.ToStart();
  EXPECT_EQ(picker.Count(), low);
}

TEST_F(ChoosingTest, APanelListsWhatPassesAndLeavesTheListAlone) {
  constexpr std::int32_t mango = 50, jam = 60;
  auto& panel = show("ui/inventory_panel").require<InventoryPanelScript>();
  const auto some = [](std::int32_t id, std::int64_t count) {
    return std::make_shared<InventoryEntity>(id, count);
  };
  const InventoryEntityList items{some(mango, 3), some(jam, 0), some(CoinsID(), 9)};
  const auto fill = [&](InventoryPanelScript::FilterArgs filter) {
    panel.Init(filter, items);
    while (panel.isFilling()) run(frame);
  };
  fill({.filterVisible = true, .filterCount = true});
  EXPECT_EQ(panel.InventoryEntryLookup.size(), 1u);
  EXPECT_TRUE(panel.InventoryEntryLookup.contains(mango));
  fill({});
  EXPECT_EQ(panel.InventoryEntryLookup.size(), 3u);
  panel.RefreshEntry(jam);  // of which the player has none
  EXPECT_EQ(panel.InventoryEntryLookup.size(), 2u);
}

TEST_F(ChoosingTest, ALongListHasOnlyTheRowsThatAreSeen) {
  SceneObject& object = show("menus/menu_blade");
  auto& list = *object.getInChildren<LongList>();
  std::vector<int> filled;
  list.show(10'000, [&](SceneObject&, int index) { filled.push_back(index); });
  EXPECT_LT(filled.size(), 10u);
  EXPECT_EQ(filled.front(), 0);
  const std::size_t atOnce = list.rows().size();
  run(0.1);
  EXPECT_EQ(list.rows().size(), atOnce) << "later ones would stand in the way of those that fly in";
  list.scrollTo(5'000);
  run(0.1);
  EXPECT_TRUE(list.row(5'000));
  EXPECT_FALSE(list.row(0));
  EXPECT_LT(list.object().children().size(), 10u);
  list.scrollTo(9'999);
  EXPECT_TRUE(list.row(9'999));
  list.show(0, [](SceneObject&, int) {});
  EXPECT_TRUE(list.rows().empty());
  EXPECT_TRUE(std::ranges::none_of(list.object().children(), &SceneObject::activeSelf));
}

// Whatever the player cannot have yet comes last.
TEST_F(ChoosingTest, TheShopListsWhatIsNearestAtHandFirst) {
  const auto listed = [](std::vector<ShopItem> items) {
    mergeSort(items, EntitySort);
    std::string names;
    for (const ShopItem& item : items) names += item.entry->entityName + " ";
    return names;
  };
  const auto entry = [](auto made, const char* name, int level) {
    made->entityName = name;
    made->level = level;
    return made;
  };
  const auto structure = [&](const char* name, int level) {
    return entry(std::make_shared<StructureStatic>(), name, level);
  };
  const auto pearls = structure("pearls", 1), full = structure("full", 1), dear = structure("dear", 1),
             cheap = structure("cheap", 1), sale = structure("sale", 1), later = structure("later", 9),
             soon = structure("soon", 5);
  EXPECT_EQ(listed({{.entry = later.get(), .isWithinReach = false},
                    {.entry = full.get(), .isAtLimit = true, .costsDiamonds = true, .price = 1},
                    {.entry = pearls.get(), .costsDiamonds = true, .price = 5},
                    {.entry = soon.get(), .isWithinReach = false, .hasSaleTag = true},
                    {.entry = dear.get(), .price = 90},
                    {.entry = sale.get(), .hasSaleTag = true, .price = 400},
                    {.entry = cheap.get(), .price = 20}}),
            "sale cheap dear pearls full soon later ");

  const auto decoration = [&](const char* name, DecorationType kind, bool isLocked) {
    auto made = entry(std::make_shared<DecorationStatic>(), name, 1);
    made->decorationType = kind;
    made->isLocked = isLocked;
    return made;
  };
  const auto wish = decoration("a wish", DecorationType::WISHINGWELL, true),
             spring = decoration("spring", DecorationType::SEASON_1, true),
             bloom = decoration("bloom", DecorationType::SEASON_1, true),
             palm = decoration("palm", DecorationType::GENERIC, false);
  EXPECT_EQ(listed({{.entry = wish.get(), .price = 1},
                    {.entry = spring.get(), .price = 2},
                    {.entry = bloom.get(), .price = 3},
                    {.entry = palm.get(), .price = 50}}),
            "palm spring bloom a wish ");
}

}  // namespace
}  // namespace quav
