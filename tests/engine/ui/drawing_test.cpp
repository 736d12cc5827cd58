/*
 * Draws the interface offscreen and reads single pixels of the screenshot, to check how sprites
 * fill their widgets, what covers what, how changes and clipping show and how the root fits the
 * screen. Tests place widgets with add(), call draw() and compare at() with plain colours; the
 * picture is as old as the last draw(). Since a unit is a pixel and textures are not smoothed,
 * most edges can be checked to the exact pixel. The menu test also asks the pointer, which has to
 * agree with what is seen.
 */
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/graphics/sprite.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/ui/pointer.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/texture_widget.h"
#include "engine/ui/ui_root.h"
#include "engine/ui/widget_collider.h"

namespace quav {

// GoogleTest finds this by the namespace of the argument, so it stands outside the unnamed one.
// The channels are widened to int to be printed as numbers and not as characters.
void PrintTo(const Color32& color, std::ostream* out) {
  *out << int{color.r} << ',' << int{color.g} << ',' << int{color.b} << ',' << int{color.a};
}

namespace {

constexpr Color32 black{0, 0, 0, 255}, white{255, 255, 255, 255}, red{255, 0, 0, 255}, green{0, 255, 0, 255},
    blue{0, 0, 255, 255}, yellow{255, 255, 0, 255};

// A screen of 200 by 100 pixels, a unit each, with the middle at (0, 0).
class UiDrawingTest : public testing::Test {
 public:
  Engine engine{{.display = EngineOptions::Display::offscreen, .size = {200, 100}}};
  // Initialised through makeRoot(), which already uses engine, so engine has to stand above it.
  UiRoot& root = makeRoot();

  UiRoot& makeRoot() {
    UiRoot& made = engine.scene().create("root").add<UiRoot>();
    // As high as the screen, which makes one unit one pixel.
    made.setActiveHeight(100);
    return made;
  }
  template <class T = SpriteWidget>
  T& add(Component& parent, Vec2 position, IVec2 size, Color color = {}) {
    SceneObject& object = engine.scene().create("widget", &parent.object());
    // The place is relative to the parent, so a widget in a shifted panel is shifted with it.
    object.transform().setPosition(Vec3(position, 0));
    T& made = object.add<T>();
    made.setSize(size);
    made.setColor(color);
    return made;
  }
  // The colour in the middle of the pixel to the upper right of that point.
  Color32 at(int x, int y) const { return shot.at(x + 100, y + 50); }
  void draw() {
    // The frame has to run first, since it brings the changes made so far onto the screen that is
    // then copied.
    engine.frame(0.02);
    shot = engine.graphics().screenshot();
  }
  Picture shot;
};

// Two by two squares of `size` pixels: red and green below, blue and yellow above.
std::shared_ptr<Texture> checked(int size) {
  Picture picture{{2 * size, 2 * size}, std::vector<Color32>(4 * size * size)};
  for (int y = 0; y < 2 * size; ++y) {
    for (int x = 0; x < 2 * size; ++x) {
      // Row 0 is the lowest, so small y gives the red and green half.
      picture.at(x, y) = y < size ? (x < size ? red : green) : (x < size ? blue : yellow);
    }
  }
  auto texture = std::make_shared<Texture>(std::move(picture));
  // Without smoothing or smaller copies of the texture a pixel has exactly one of the four
  // colours, even beside a seam.
  texture->setFilter(Texture::Filter::point);
  texture->setMipMaps(false);
  return texture;
}

TEST_F(UiDrawingTest, SpritesCoverTheirWidgetsInEveryMode) {
  const auto sprite = std::make_shared<Sprite>(checked(10));
  sprite->border = {10, 10, 5, 5};
  using Mode = SpriteWidget::Mode;
  using Fill = SpriteWidget::Fill;
  struct Case {
    const char* name;
    std::function<void(SpriteWidget&)> set;
    // Around the middle of a widget of 60 by 60.
    std::vector<std::pair<IVec2, Color32>> pixels;
  };
  const auto filled = [](Fill style, float amount, bool backwards = false) {
    // Captured by value, because the setter runs later in the loop, when the arguments of filled()
    // are gone.
    return [=](SpriteWidget& widget) {
      widget.setMode(Mode::filled);
      widget.setFillStyle(style);
      // The amount is a share of the length or of the angle. A quarter of the full turn shows the
      // upper right, clockwise from the top; 0.95 leaves 18 degrees open just left of the top,
      // where (-2, 25) lies. Half of a quarter turn is 45 degrees and shows what is above the
      // diagonal from the lower left corner.
      widget.setFillAmount(amount);
      widget.setFillsBackwards(backwards);
    };
  };
  // The widget reaches from -30 to 29. Simple stretches each square to 30 pixels; sliced keeps the
  // left and lower borders at 10, so red ends at -21; tiled repeats the 20 pixel picture from the
  // lower left, so red begins again at -10. Filling 0.75 to the right covers 45 columns, up to 14,
  // and 0.25 from the top covers 15 rows, down to 15.
  const Case cases[] = {
      {"simple",
       [](SpriteWidget&) {},
       {{{-1, -1}, red}, {{0, -1}, green}, {{-1, 0}, blue}, {{29, 29}, yellow}, {{30, 0}, black}}},
      {"flipped",
       [](SpriteWidget& widget) { widget.setFlipX(true); },
       {{{-1, -1}, green}, {{0, -1}, red}, {{29, 29}, blue}}},
      // The lower left border is all of the red square.
      {"sliced",
       [](SpriteWidget& widget) { widget.setMode(Mode::sliced); },
       {{{-21, -21}, red}, {{-20, -21}, green}, {{-21, -20}, blue}, {{-20, -20}, yellow}}},
      {"tiled",
       [](SpriteWidget& widget) { widget.setMode(Mode::tiled); },
       {{{-30, -30}, red}, {{-11, -30}, green}, {{-10, -30}, red}, {{29, 29}, yellow}}},
      {"right", filled(Fill::right, 0.75f), {{{-30, -30}, red}, {{14, -1}, green}, {{15, -1}, black}}},
      {"from the top", filled(Fill::up, 0.25f, true), {{{0, 14}, black}, {{0, 15}, yellow}}},
      {"quarter", filled(Fill::quarterTurn, 0.5f), {{{-10, 0}, blue}, {{10, 0}, black}, {{20, 25}, yellow}}},
      {"half", filled(Fill::halfTurn, 0.5f), {{{-1, -29}, red}, {{1, 0}, black}}},
      {"clock", filled(Fill::fullTurn, 0.25f), {{{1, 1}, yellow}, {{1, -2}, black}, {{-2, 1}, black}}},
      {"clock back", filled(Fill::fullTurn, 0.25f, true), {{{1, 1}, black}, {{-2, 1}, blue}}},
      {"clock nearly round",
       filled(Fill::fullTurn, 0.95f),
       {{{1, 29}, yellow}, {{-1, -2}, red}, {{-2, 25}, black}}},
      {"nothing", filled(Fill::fullTurn, 0), {{{1, 1}, black}}},
  };
  for (const Case& c : cases) {
    SpriteWidget& widget = add(root, {0, 0}, {60, 60});
    widget.setSprite(sprite);
    c.set(widget);
    draw();
    for (const auto& [point, color] : c.pixels) {
      EXPECT_EQ(at(point.x, point.y), color) << c.name << " at " << point.x << "," << point.y;
    }
    // Gone at once, so that nothing of it lies under the widget of the next case.
    widget.object().destroyNow();
  }
}

TEST_F(UiDrawingTest, DepthDecidesWithinAndBetweenPanels) {
  Panel& upper = add<Panel>(root, {0, 0}, {100, 100});
  Panel& lower = add<Panel>(root, {0, 0}, {100, 100});
  upper.setDepth(2);
  lower.setDepth(1);
  add(upper, {0, 0}, {10, 10}, {1, 0, 0, 1});
  SpriteWidget& front = add(lower, {5, 0}, {20, 20}, {0, 1, 0, 1});
  SpriteWidget& back = add(lower, {5, 0}, {40, 40}, {0, 0, 1, 1});
  // Depth 100 counts within the lower panel alone: the red widget, untouched at its default depth,
  // still covers it because its panel is higher.
  front.setDepth(100);
  draw();
  EXPECT_EQ(at(0, 0), red);
  EXPECT_EQ(at(10, 0), green);
  EXPECT_EQ(at(20, 0), blue);
  EXPECT_EQ(engine.graphics().drawCalls(), 1) << "all are plain colour";
  back.setDepth(101);
  // The sorting order of a panel is compared before its depth: 1 lifts the lower panel over the
  // one with depth 2. Inside it, back with 101 now covers front.
  lower.sortingOrder = 1;
  draw();
  EXPECT_EQ(at(0, 0), blue);
}

// Menus on one another: whoever is seen is also the one that is touched.
TEST_F(UiDrawingTest, AMenuCoversEverythingInTheOneBelow) {
  root.object().setLayerOfAll(layerNamed("HUD"));
  struct Menu {
    Panel& panel;
    SpriteWidget& list;
  };
  const auto makeMenu = [&](Color color) {
    Panel& panel = add<Panel>(root, {0, 0}, {100, 100});
    add(panel, {0, 0}, {80, 80}, color);
    // A clipping panel inside the menu, with a list of its own. It has to stay in the order of its
    // menu and must not rise above a menu that is shown later.
    Panel& window = add<Panel>(panel, {0, 0}, {60, 60});
    window.setClips(true);
    SpriteWidget& list = add(window, {0, 0}, {20, 20}, color);
    for (Widget* widget : panel.object().allInChildren<Widget>()) widget->object().add<WidgetCollider>();
    return Menu{panel, list};
  };
  // The pointer counts pixels from the lower left corner, so the same shift as in at() makes both
  // speak of one point.
  const auto touched = [&](int x, int y) { return engine.pointer().objectAt({x + 100, y + 50}); };
  const Menu early = makeMenu({1, 0, 0, 1}), late = makeMenu({0, 1, 0, 1});
  // Moved aside so that the later menu has just its background at (0, 0), right over the list of
  // the early one.
  late.list.object().transform().setPosition({25, 0, 0});
  draw();
  EXPECT_EQ(at(0, 0), green) << "the lower list does not show through";
  EXPECT_TRUE(touched(0, 0)->isBelow(late.panel.object()));

  // Larger than the number of siblings, it puts the menu last; panels that are otherwise equal are
  // drawn in that order.
  early.panel.object().setSiblingIndex(100);
  draw();
  EXPECT_EQ(at(25, 0), red) << "made early and shown late";
  EXPECT_TRUE(touched(25, 0)->isBelow(early.panel.object()));
  // The sorting order outweighs the place among the siblings, so the menu goes below again though
  // it is still the last.
  early.panel.sortingOrder = -1;
  draw();
  EXPECT_EQ(at(0, 0), green);

  // A thing that is no widget stands in its menu too.
  SceneObject& thing = engine.scene().create("thing", &early.list.object());
  thing.transform().setScale({30, 30, 1});
  auto& renderer = thing.add<SpriteRenderer>();
  renderer.sprite = std::make_shared<Sprite>(Texture::white());
  renderer.sprite->pixelsPerUnit = 1;
  renderer.color = {0, 0, 1, 1};
  draw();
  EXPECT_EQ(at(0, 0), green) << "below the upper menu";
  // The renderer has no order set itself; it rises together with the menu it stands in.
  early.panel.sortingOrder = 1;
  draw();
  EXPECT_EQ(at(0, 0), blue) << "over its own";

  UiRoot& other = makeRoot();
  add(other, {0, 0}, {10, 10}, {1, 1, 0, 1});
  other.camera().depth = 9;
  draw();
  EXPECT_EQ(at(0, 0), blue) << "each root is drawn once, by its own camera";
}

TEST_F(UiDrawingTest, ChangesShowInTheNextFrame) {
  Panel& panel = add<Panel>(root, {0, 0}, {100, 100});
  SpriteWidget& parent = add(panel, {0, 0}, {40, 40});
  SpriteWidget& widget = add(parent, {0, 0}, {20, 20}, {1, 0, 0, 1});
  draw();
  EXPECT_EQ(at(0, 0), red);
  // The steps build on one another, so their order counts: the parent's shift of -100 cancels the
  // widget's 100. Changing the parent keeps the place on the screen, as a local 100 under the root
  // would leave (0, 0) black. From then on the root is its panel, whose alpha therefore hides it.
  const struct {
    const char* name;
    std::function<void()> change;
    Color32 color;
  } steps[] = {
      {"colour", [&] { widget.setColor({0, 1, 0, 1}); }, green},
      {"moved away", [&] { widget.object().transform().setPosition({100, 0, 0}); }, white},
      {"a parent brings it back", [&] { parent.object().transform().setPosition({-100, 0, 0}); }, green},
      {"beside its parent", [&] { widget.object().setParent(&root.object()); }, green},
      {"its new panel fades", [&] { root.setAlpha(0); }, black},
      {"and comes back", [&] { root.setAlpha(1); }, green},
      {"hidden", [&] { widget.object().setActive(false); }, black},
      {"shown", [&] { widget.object().setActive(true); }, green},
      {"disabled", [&] { widget.setEnabled(false); }, black},
      {"enabled", [&] { widget.setEnabled(true); }, green},
  };
  for (const auto& step : steps) {
    step.change();
    draw();
    EXPECT_EQ(at(0, 0), step.color) << step.name;
  }
  widget.object().destroy();
  draw();
  draw();
  EXPECT_EQ(at(0, 0), black);
}

TEST_F(UiDrawingTest, PanelsClipTheirContentSoftly) {
  Panel& outer = add<Panel>(root, {0, 0}, {100, 60});
  Panel& panel = add<Panel>(outer, {20, 0}, {100, 40});
  outer.setClips(true);
  panel.setClips(true);
  // Larger than both panels, so the edges seen are theirs: the inner one spans -30 to 70 and -20
  // to 20, the outer one ends at 50, and what remains is the part they share.
  add(panel, {0, 0}, {500, 500});
  draw();
  EXPECT_EQ(at(-30, -20), white);
  EXPECT_EQ(at(-31, 0), black) << "left of the inner panel";
  EXPECT_EQ(at(0, 20), black) << "above it";
  EXPECT_EQ(at(49, 0), white);
  EXPECT_EQ(at(50, 0), black) << "right of the outer panel";

  panel.setClipSoftness({0, 10});
  draw();
  EXPECT_EQ(at(0, 0), white);
  // The upper edge at 20 now fades over 10 units, so 15 is halfway and about half as bright. The
  // tolerance allows for the pixel's middle lying a little higher.
  EXPECT_NEAR(at(0, 15).r, 128, 20);
}

TEST_F(UiDrawingTest, TheRootFitsTheScreenAndItsSafeArea) {
  root.setActiveHeight(400);
  draw();
  // 400 units on 100 pixels are four units a pixel, so 200 pixels of width make 800.
  EXPECT_EQ(root.size(), IVec2(800, 400));
  EXPECT_EQ(root.pixelSizeAdjustment(), 4);
  Screen screen = engine.input().screen();
  screen.safeArea = {10, 0, 180, 100};
  engine.input().setScreen(screen);
  SafeArea& safe = add<SafeArea>(root, {0, 0}, {1, 1});
  draw();
  // The widget takes its size from the screen, not from the 1 by 1 it was added with. Ten pixels
  // on the left are 40 units, so it begins at -400 + 40 and is 180 * 4 = 720 wide.
  EXPECT_EQ(safe.boundsIn(root.object()), (Rect{-360, -200, 720, 400}));
  engine.graphics().resize({100, 200});
  draw();
  // In an upright screen the width is what is kept: 400 * 4 / 3 is 533 rounded, and the height is
  // twice the unrounded width, 1067.
  EXPECT_EQ(root.size(), IVec2(533, 1067)) << "upright, it is as wide as on a tablet";
}

}  // namespace
}  // namespace quav
