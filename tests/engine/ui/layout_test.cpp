#include "engine/ui/layout/layout.h"

#include <fmt/format.h>

#include "base/merge_sort.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/layout/grid_layout.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/panel.h"
#include "engine/ui/scrolling/centre_on_child.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/widget.h"

namespace quav {
namespace {

class LayoutTest : public testing::Test {
 public:
  Engine engine;
  SceneObject& list = engine.scene().create("list");

  SceneObject& add(std::string name, IVec2 size = {10, 10}) {
    SceneObject& child = engine.scene().create(std::move(name), &list);
    child.add<Widget>().setSize(size);
    return child;
  }
  // "a(0,0) b(20,0)": the shown children and their places, in the order of the tree.
  std::string places() const {
    std::string text;
    for (const SceneObject* child : list.children()) {
      if (!child->isActive()) continue;
      const Vec3 place = child->transform().position();
      text += fmt::format("{}{}({:g},{:g})", text.empty() ? "" : " ", child->name(), place.x, place.y);
    }
    return text;
  }
};

TEST_F(LayoutTest, GridFillsLinesInItsDirection) {
  auto& grid = list.add<GridLayout>();
  grid.cellSize = {20, 10};
  for (const char* name : {"a", "b", "c"}) add(name);
  struct Case {
    GridLayout::Direction direction;
    int perLine;
    Vec2 pivot;
    const char* places;
  };
  const auto horizontal = GridLayout::Direction::horizontal, vertical = GridLayout::Direction::vertical;
  for (const Case& c : {Case{horizontal, 0, {0, 1}, "a(0,0) b(20,0) c(40,0)"},
                        Case{horizontal, 2, {0, 1}, "a(0,0) b(20,0) c(0,-10)"},
                        Case{vertical, 2, {0, 1}, "a(0,0) b(0,-10) c(20,0)"},
                        Case{horizontal, 0, {0.5f, 0.5f}, "a(-20,0) b(0,0) c(20,0)"},
                        Case{vertical, 0, {0, 0}, "a(0,20) b(0,10) c(0,0)"}}) {
    grid.direction = c.direction, grid.perLine = c.perLine, grid.pivot = c.pivot;
    grid.reposition();
    EXPECT_EQ(places(), c.places);
  }
}

TEST_F(LayoutTest, HiddenAndDestroyedChildrenLeaveNoGap) {
  auto& grid = list.add<GridLayout>();
  grid.cellSize = {20, 10};
  SceneObject &hidden = add("hidden"), &destroyed = add("destroyed");
  add("last");
  hidden.setActive(false);
  destroyed.destroy();
  grid.reposition();
  EXPECT_EQ(places(), "last(0,0)");
}

TEST_F(LayoutTest, TableRowsAndColumnsFitTheirWidgets) {
  auto& table = list.add<TableLayout>();
  table.columns = 2;
  table.padding = {1, 2};
  add("a", {10, 10});
  add("b", {30, 20});
  add("c", {20, 40});
  // Positions are the middles of the widgets; the first column is 22 wide, the first row 24 high.
  table.reposition();
  EXPECT_EQ(places(), "a(6,-7) b(38,-12) c(11,-46)");
  table.reposition();
  EXPECT_EQ(places(), "a(6,-7) b(38,-12) c(11,-46)") << "a second time changes nothing";
  list.setActive(false);
  table.columns = 1;
  table.reposition();
  list.setActive(true);
  EXPECT_EQ(places(), "a(6,-7) b(16,-26) c(11,-60)") << "a hidden menu is laid out before it opens";
}

// Menus grow from nothing when they open, and lay out their content before that.
TEST_F(LayoutTest, IsTheSameInAMenuThatIsStillSqueezedToNothing) {
  std::string expected;
  for (const float scale : {1.0f, 0.0f}) {
    SceneObject& menu = engine.scene().create("menu");
    menu.transform().setScale({scale, scale, 1});
    list.setParent(&menu, Keep::localPlace);
    list.add<TableLayout>().columns = 1;
    add("a", {10, 30});
    engine.scene().create("b").add<Widget>().setSize({20, 10});
    engine.scene().find("b")->setParent(&list);

    Widget& frame = engine.scene().create("frame", &menu).add<Widget>();
    frame.setSize({200, 100});
    SceneObject& view = engine.scene().create("view", &menu);
    view.add<Panel>().setClips(true);
    view.add<ScrollView>().movement = ScrollView::Movement::both;
    view.add<CentreOnChild>();
    SceneObject& row = engine.scene().create("row", &view);
    row.transform().setPosition({30, 0, 0});
    row.add<Widget>().anchors().update = AnchorUpdate::onStarted;
    row.get<Widget>()->anchorTo(frame.object(), 10, 10, -10, -10);
    for (int i = 0; i < 60; ++i) engine.frame(0.1);

    const Rect anchored = row.get<Widget>()->boundsIn(menu);
    const std::string found = fmt::format("{} {:.0f} {:.0f} {:.0f} {:.0f}", places(), anchored.x, anchored.y,
                                          anchored.width, view.transform().position().x);
    if (expected.empty()) expected = found;
    EXPECT_EQ(found, expected);
    list.setParent(nullptr, Keep::localPlace);
    list.get<TableLayout>()->destroy();
    while (!list.children().empty()) list.children()[0]->destroyNow();
    menu.destroyNow();
    engine.frame(0.1);
  }
}

TEST_F(LayoutTest, SmoothlyTakesSomeFramesToTheSamePlaces) {
  auto& grid = list.add<GridLayout>();
  grid.cellSize = {200, 10};
  add("a");
  SceneObject& second = add("b");
  grid.smooth = true;
  grid.reposition();
  engine.frame(0);  // the start lays out at once
  EXPECT_EQ(places(), "a(0,0) b(200,0)");
  list.child("a")->setActive(false);
  grid.reposition();
  engine.frame(0.02);
  EXPECT_GT(second.transform().position().x, 50);
  EXPECT_LT(second.transform().position().x, 200);
  for (int i = 0; i < 60; ++i) engine.frame(0.02);
  EXPECT_EQ(places(), "b(0,0)");
}

TEST_F(LayoutTest, ReportsInsideTheCall) {
  auto& grid = list.add<GridLayout>();
  int reports = 0;
  grid.repositioned.subscribe(&grid, [&] {
    ++reports;
    grid.repositioned.unsubscribeAll(&grid);
  });
  grid.reposition();
  grid.reposition();
  EXPECT_EQ(reports, 1);
}

TEST_F(LayoutTest, ItsComparisonOrdersTheChildren) {
  auto& grid = list.add<GridLayout>();
  grid.cellSize = {20, 10};
  for (const char* name : {"b2", "a1", "b1", "a2"}) add(name);
  grid.comparison = [](const SceneObject& a, const SceneObject& b) { return a.name()[0] - b.name()[0]; };
  grid.reposition();
  EXPECT_EQ(places(), "b2(40,0) a1(0,0) b1(60,0) a2(20,0)") << "equal ones keep their order";
}

TEST(MergeSort, LosesNothingToAContradictoryComparison) {
  // Rock, paper and scissors: everybody comes before one and after another.
  std::vector<int> hands;
  for (int i = 0; i < 1000; ++i) hands.push_back(i);
  auto sorted = hands;
  mergeSort(sorted, [](int a, int b) { return (a - b) % 3 == 0 ? 0 : ((a - b) % 3 + 3) % 3 == 1 ? 1 : -1; });
  std::vector<int> again = sorted;
  std::ranges::sort(again);
  EXPECT_EQ(again, hands);

  std::vector<std::pair<int, int>> pairs;
  for (int i = 0; i < 101; ++i) pairs.emplace_back(i * 37 % 10, i);
  auto expected = pairs;
  std::ranges::sort(expected);
  mergeSort(pairs, [](const auto& a, const auto& b) { return a.first - b.first; });
  EXPECT_EQ(pairs, expected) << "sound comparisons sort, and stably";
}

}  // namespace
}  // namespace quav
