#include "engine/ui/widget.h"

#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/ui/panel.h"

namespace quav {
namespace {

class WidgetTest : public testing::Test {
 public:
  Engine engine;
  Panel& panel = add<Panel>(nullptr, {400, 300});

  template <class T>
  T& add(Component* parent, IVec2 size, Vec2 position = {}) {
    SceneObject& object = engine.scene().create("widget", parent ? &parent->object() : nullptr);
    object.transform().setPosition(Vec3(position, 0));
    T& made = object.add<T>();
    made.setSize(size);
    return made;
  }
};

TEST_F(WidgetTest, GreyingOutAndBackGivesTheSameColour) {
  Widget& widget = add<Widget>(&panel, {10, 10});
  const Color before{0.25f, 0.5f, 1, 1};
  widget.setColor(before);
  const Color grey{0.5f, 0.5f, 0.5f, 0};
  widget.setColor(widget.color() - grey);
  EXPECT_EQ(widget.color().r, -0.25f);
  widget.setColor(widget.color() + grey);
  EXPECT_EQ(widget.color(), before);
}

TEST_F(WidgetTest, AlphaMultipliesDownTheTree) {
  Widget& box = add<Widget>(&panel, {10, 10});
  Widget& inner = add<Widget>(&box, {10, 10});
  panel.setAlpha(0.5f);
  box.setAlpha(0.5f);
  inner.setAlpha(2);
  EXPECT_EQ(inner.shownAlpha(), 0.5f);
  panel.setAlpha(0);
  EXPECT_FALSE(inner.isVisible());
}

TEST_F(WidgetTest, SeenOnlyInsideTheClipRegionsAbove) {
  Panel& inner = add<Panel>(&panel, {100, 100});
  Widget& widget = add<Widget>(&inner, {20, 20}, {55, 0});
  EXPECT_TRUE(widget.isVisible());
  inner.setClips(true);
  EXPECT_TRUE(widget.isVisible()) << "a part is inside";
  widget.object().transform().setPosition({60, 0, 0});
  EXPECT_FALSE(widget.isVisible());
  inner.setClipOffset({10, 0});
  EXPECT_TRUE(widget.isVisible());

  panel.setClips(true);
  inner.object().transform().setPosition({300, 0, 0});
  EXPECT_FALSE(widget.isVisible()) << "the outer panel cuts off the inner one";
  EXPECT_FALSE(inner.shows(widget.object().transform().worldPosition()));
}

TEST_F(WidgetTest, AnchoredEdgesFollowTheirTargets) {
  Widget& frame = add<Widget>(&panel, {200, 100}, {10, 20});
  Widget& widget = add<Widget>(&panel, {30, 30});
  widget.anchorTo(frame.object(), 5.9f, 5, -5.9f, -5);
  EXPECT_EQ(widget.size(), IVec2(190, 90)) << "offsets are truncated towards zero";
  EXPECT_EQ(widget.boundsIn(frame.object()), (Rect{-95, -45, 190, 90}));

  // Among others and elsewhere it still holds, frame by frame.
  Widget& elsewhere = add<Widget>(nullptr, {1, 1}, {-500, 70});
  widget.object().setParent(&elsewhere.object());
  frame.setWidth(300);
  frame.object().transform().setPosition({0, 0, 0});
  engine.frame(0.1);
  EXPECT_EQ(widget.boundsIn(frame.object()), (Rect{-145, -45, 290, 90}));

  // A single edge moves the widget and leaves its size.
  widget.anchors() = {};
  widget.anchors().right = {frame.object(), 0.5f, 10};
  widget.updateAnchors();
  EXPECT_EQ(widget.width(), 290);
  EXPECT_EQ(widget.boundsIn(frame.object()).right(), 10);
}

TEST_F(WidgetTest, AnchorsAreBroughtUpToDateWhenAsked) {
  Widget& frame = add<Widget>(&panel, {100, 100});
  struct Case {
    AnchorUpdate update;
    int afterFrame, afterShowing;
  };
  for (const Case& c : {Case{AnchorUpdate::everyFrame, 120, 140}, Case{AnchorUpdate::onActivated, 100, 140},
                        Case{AnchorUpdate::onStarted, 100, 100}}) {
    frame.setWidth(100);
    Widget& widget = add<Widget>(&panel, {10, 10});
    widget.anchors() = {{frame.object(), 0, 0}, {}, {frame.object(), 1, 0}, {}, c.update};
    engine.frame(0.1);
    EXPECT_EQ(widget.width(), 100);
    frame.setWidth(120);
    engine.frame(0.1);
    EXPECT_EQ(widget.width(), c.afterFrame);
    widget.object().setActive(false);
    frame.setWidth(140);
    widget.object().setActive(true);
    if (c.update == AnchorUpdate::everyFrame) engine.frame(0.1);
    EXPECT_EQ(widget.width(), c.afterShowing);
  }
}

TEST_F(WidgetTest, TellsOfNewDimensionsOnce) {
  static int told;
  told = 0;
  panel.dimensionsChanged.subscribe([] { ++told; });
  panel.setWidth(50);
  panel.setWidth(50);
  EXPECT_EQ(told, 1);
}

TEST_F(WidgetTest, RaisingASubtreeLiftsPanelsAsAWhole) {
  Widget& outside = add<Widget>(&panel, {1, 1});
  Widget& plain = add<Widget>(&outside, {1, 1});
  Panel& inner = add<Panel>(&outside, {1, 1});
  Widget& drawnByInner = add<Widget>(&inner, {1, 1});
  Widget::raise(outside.object(), 10);
  EXPECT_EQ(outside.depth(), 10);
  EXPECT_EQ(plain.depth(), 10);
  EXPECT_EQ(inner.depth(), 10);
  EXPECT_EQ(drawnByInner.depth(), 0);
}

}  // namespace
}  // namespace quav
