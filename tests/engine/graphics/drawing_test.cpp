#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

constexpr Color32 black{0, 0, 0, 255}, red{255, 0, 0, 255}, blue{0, 0, 255, 255};

// A screen of 64 x 64 pixels on which one unit of the world is one pixel, and the origin its middle.
class DrawingTest : public testing::Test {
 public:
  Engine engine{{.display = EngineOptions::Display::offscreen, .size = {64, 64}}};
  Camera& camera = addCamera();

  Camera& addCamera() {
    SceneObject& object = engine.scene().create("camera");
    object.transform().setPosition({0, 0, 100});
    Camera& camera = object.add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 32;
    return camera;
  }

  // A square of that many pixels, made of the lower left, lower right, upper left and upper right colour.
  SpriteRenderer& addSprite(std::array<Color32, 4> colors, Vec3 place, float size = 20) {
    SpriteRenderer& renderer = engine.scene().create("sprite").add<SpriteRenderer>();
    auto texture = std::make_shared<Texture>(Picture{{2, 2}, {colors.begin(), colors.end()}});
    texture->setFilter(Texture::Filter::point);
    renderer.sprite = std::make_shared<Sprite>(texture);
    renderer.sprite->pixelsPerUnit = 2 / size;
    renderer.object().transform().setPosition(place);
    return renderer;
  }
  SpriteRenderer& addSprite(Color32 color, Vec3 place, float size = 20) {
    return addSprite({color, color, color, color}, place, size);
  }

  // The pixel at that place of the world, after one more frame.
  Color32 pixel(int x, int y) {
    engine.frame(0.1);
    return engine.graphics().screenshot().at(x + 32, y + 32);
  }
};

TEST_F(DrawingTest, LaterOnesCoverEarlierOnesByLayerThenOrderThenDistance) {
  SpriteRenderer& first = addSprite(red, {0, 0, 0});
  SpriteRenderer& second = addSprite(blue, {5, 0, 0});
  EXPECT_EQ(pixel(0, 0), blue) << "equals stay in the order of creation";
  EXPECT_EQ(pixel(-7, 0), red);
  EXPECT_EQ(pixel(-12, 0), black);

  first.object().transform().setPosition({0, 0, 1});
  EXPECT_EQ(pixel(0, 0), red) << "the nearer one covers";
  second.sortingOrder = 1;
  EXPECT_EQ(pixel(0, 0), blue) << "whatever the distance";
  first.sortingLayer = SortingLayer::hud;
  EXPECT_EQ(pixel(0, 0), red) << "whatever the order";
}

}  // namespace
}  // namespace quav
