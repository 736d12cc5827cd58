#include "engine/ui/scrolling/scroll_view.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/layout/grid_layout.h"
#include "engine/ui/scrolling/centre_on_child.h"

namespace quav {
namespace {

// A window of 100 by 100 units on a column of rows, 40 high each.
class ScrollViewTest : public testing::Test {
 public:
  Engine engine;
  SceneObject& window = engine.scene().create("window");
  Panel& panel = window.add<Panel>();
  ScrollView& view = window.add<ScrollView>();
  SceneObject& list = engine.scene().create("list", &window);
  GridLayout& grid = list.add<GridLayout>();

  ScrollViewTest() {
    panel.setClips(true);
    grid.cellSize = {100, 40};
    grid.perLine = 1;
  }
  void addRows(int count) {
    for (int i = 0; i < count; ++i) {
      engine.scene().create(fmt::format("row {}", i), &list).add<Widget>().setSize({100, 40});
    }
    grid.reposition();
    view.resetPosition();
  }
  // What lies above and below the window; negative where it gapes.
  Vec2 hidden() const {
    const Rect content = view.contentBounds(), region = panel.rect();
    return {content.top() - region.top(), region.y - content.y};
  }
  void frames(int count) {
    for (int i = 0; i < count; ++i) engine.frame(0.02);
  }
  void expectHidden(float above, float below) const {
    EXPECT_NEAR(hidden().x, above, 0.01f);
    EXPECT_NEAR(hidden().y, below, 0.01f);
  }
};

TEST_F(ScrollViewTest, StartsAtItsPivotAndStaysInPlace) {
  addRows(5);
  EXPECT_TRUE(view.needsScrolling());
  expectHidden(0, 100);
  view.moveBy({0, 30});
  expectHidden(30, 70);
  EXPECT_EQ(panel.boundsIn(window), panel.rect());
  EXPECT_NEAR(window.transform().position().y + panel.rect().center().y, 0, 0.01f)
      << "the window has not moved";
  view.moveBy({0, 500});
  view.restrictWithinBounds();
  expectHidden(100, 0);
  view.setScrolled({0, 0.25f});
  expectHidden(25, 75);
  EXPECT_NEAR(view.scrolled().y, 0.25f, 0.001f);
}

TEST_F(ScrollViewTest, ContentThatFitsRestsAtItsPivotAndCannotBeDragged) {
  addRows(2);
  EXPECT_FALSE(view.needsScrolling());
  expectHidden(0, -20);
  view.press(true);
  view.drag({0, 50});
  view.press(false);
  EXPECT_FALSE(view.isDragging());
  view.contentPivot = {0.5f, 0.5f};
  view.resetPosition();
  expectHidden(-10, -10);
}

TEST_F(ScrollViewTest, ADragHasMomentumAndSpringsBackAtTheEdge) {
  addRows(50);
  int started = 0;
  view.dragStarted.subscribe(&view, [&] { ++started; });
  view.press(true);
  for (int i = 0; i < 5; ++i) {
    view.drag({7, 10});  // sideways it cannot move
    frames(1);
  }
  EXPECT_EQ(started, 1);
  expectHidden(50, 1850);
  view.press(false);
  frames(200);
  EXPECT_GT(hidden().x, 100) << "momentum";

  view.resetPosition();
  view.press(true);
  view.drag({0, -10});
  view.drag({0, -10});
  expectHidden(-15, 1915);
  view.restrictWithinBounds(false);  // whoever changes the content does not ask for fingers
  view.drag({0, -100});
  view.press(false);
  frames(200);
  expectHidden(0, 1900);
}

TEST_F(ScrollViewTest, AFlickGoesAsFarAtEveryFrameRate) {
  addRows(100);
  const auto glides = [&](int fps, double rest) {
    const auto move = [&](double seconds, float speed) {
      for (int i = 0; i < std::lround(seconds * fps); ++i) {
        view.drag({0, speed / static_cast<float>(fps)});
        engine.frame(1.0 / fps);
      }
    };
    view.resetPosition();
    view.press(true);
    move(0.3, 1200);
    move(rest, 0);
    view.press(false);
    const float before = hidden().x;
    move(3, 0);
    return hidden().x - before;
  };
  for (const double rest : {0.0, 0.1}) {
    const float usual = glides(30, rest);
    EXPECT_GT(usual, 10);
    for (const int fps : {10, 60, 120})
      EXPECT_NEAR(glides(fps, rest), usual, usual / 5) << fps << " " << rest;
  }
}

TEST_F(ScrollViewTest, ATapStopsAListWhereItMayStay) {
  addRows(50);
  const auto tap = [&] {
    view.press(true);
    frames(3);
    const float place = hidden().x;
    view.press(false);
    frames(100);
    return place;
  };
  view.press(true);
  view.drag({0, 30});
  frames(1);
  view.drag({0, 30});  // in the frame in which it lets go
  view.press(false);
  frames(5);
  const float stopped = tap();
  EXPECT_EQ(hidden().x, stopped);

  view.resetPosition();
  view.press(true);
  view.drag({0, -60});
  frames(20);
  view.press(false);
  frames(3);
  EXPECT_LT(tap(), -5) << "still on its way back";
  expectHidden(0, 1900);
}

TEST_F(ScrollViewTest, AChildIsCentredAndBothMomentsAreTold) {
  addRows(10);
  view.restrictWithinPanel = false;
  auto& centring = list.add<CentreOnChild>();
  frames(1);
  std::string told;
  centring.childCentred.subscribe(&centring, [&](SceneObject* child) { told += child->name() + " "; });
  centring.finished.subscribe(&centring, [&] { told += "arrived"; });
  SceneObject& fourth = *list.child("row 4");
  centring.centreOn(fourth);
  EXPECT_EQ(told, "row 4 ");
  frames(200);
  EXPECT_EQ(told, "row 4 arrived");
  EXPECT_NEAR(fourth.transform().worldPosition().y, 0, 0.01f);

  told.clear();
  view.press(true);
  view.drag({0, 45});
  frames(20);  // rests before it lets go
  view.press(false);
  EXPECT_EQ(told, "row 5 ");
}

}  // namespace
}  // namespace quav
