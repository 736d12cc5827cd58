#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/renderers/mesh_renderer.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/renderers/screen_transition.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

constexpr Color32 black{0, 0, 0, 255}, red{255, 0, 0, 255}, blue{0, 0, 255, 255};
constexpr Color32 green{0, 255, 0, 255}, white{255, 255, 255, 255};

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

TEST_F(DrawingTest, ASpriteStandsUprightAndFlipsAboutItsPivot) {
  SpriteRenderer& sprite = addSprite({red, blue, white, green}, {0, 0, 0});
  EXPECT_EQ(pixel(-5, -5), red);
  EXPECT_EQ(pixel(5, -5), blue);
  EXPECT_EQ(pixel(-5, 5), white);
  EXPECT_EQ(pixel(5, 5), green);
  sprite.flipX = true;
  EXPECT_EQ(pixel(-5, -5), blue);
  sprite.flipY = true;
  EXPECT_EQ(pixel(-5, -5), green);

  sprite.sprite->pivot = {0, 0};
  EXPECT_EQ(pixel(5, 5), black);
  EXPECT_EQ(pixel(-15, -15), green);
}

TEST_F(DrawingTest, OnlyWhatIsSeenOfAPictureIsDrawn) {
  SpriteRenderer& sprite = addSprite({red, blue, white, green}, {0, 0, 0});
  sprite.sprite->grid = {2, 2};
  sprite.sprite->cells = {1, 2};
  EXPECT_EQ(pixel(-5, -5), black);
  EXPECT_EQ(pixel(5, -5), blue);
  EXPECT_EQ(pixel(-5, 5), white);
  sprite.flipX = true;
  EXPECT_EQ(pixel(-5, -5), blue);
}

TEST_F(DrawingTest, AnOpaquePictureHidesOnlyWhatIsBehindIt) {
  const auto addOpaque = [&](Color32 color, float depth, float size) -> SpriteRenderer& {
    SpriteRenderer& sprite = addSprite(color, {0, 0, depth}, size);
    sprite.sprite->opaque = {0, 0, 2, 2};
    return sprite;
  };
  addOpaque(red, 0, 60);
  SpriteRenderer& middle = addOpaque(blue, 1, 40);
  addSprite(Color32{0, 255, 0, 51}, {0, 0, 2}, 20);
  EXPECT_EQ(pixel(0, 0), (Color32{0, 51, 204, 255}));
  EXPECT_EQ(pixel(15, 0), blue);
  EXPECT_EQ(pixel(25, 0), red);
  middle.color.a = 0;
  EXPECT_EQ(pixel(15, 0), red) << "no longer opaque";

  Camera& above = addCamera();
  above.clear = Camera::Clear::depth;
  above.depth = 1;
  above.cullingMask = LayerMask::of({"UI"});
  addOpaque(white, 0, 10).object().setLayer(layerNamed("UI"));
  EXPECT_EQ(pixel(0, 0), white);
  EXPECT_EQ(pixel(8, 0), (Color32{204, 51, 0, 255}));
}

TEST_F(DrawingTest, AnOpaquePictureHidesWhatIsDrawnInTheSameGo) {
  SpriteRenderer &below = addSprite(white, {0, 0, 0}), &above = addSprite(white, {0, 0, 1});
  above.sprite = below.sprite;
  above.sprite->opaque = {0, 0, 2, 2};
  above.object().transform().setPosition({10, 0, 1});
  below.color = {1, 0, 0, 1};
  EXPECT_EQ(pixel(-5, 0), red);
  EXPECT_EQ(pixel(5, 0), white);
  EXPECT_EQ(pixel(15, 0), white);
  above.color.a = 0.2f;
  EXPECT_EQ(pixel(5, 0), (Color32{255, 51, 51, 255})) << "seen through";
}

TEST_F(DrawingTest, ColorsAreClampedOnlyWhenDrawn) {
  SpriteRenderer& sprite = addSprite(white, {0, 0, 0});
  sprite.color = Color{1, 0.5f, 0} - Color{0.6f, 0.6f, 0.6f, 0};
  EXPECT_EQ(pixel(0, 0), (Color32{102, 0, 0, 255}));
  sprite.color = sprite.color + Color{0.6f, 0.6f, 0.6f, 0};
  EXPECT_EQ(pixel(0, 0), (Color32{255, 128, 0, 255}));
}

TEST_F(DrawingTest, ARendererWinsOverItsMaterialAndOwnCopiesTouchNobodyElse) {
  const auto shared = std::make_shared<Material>("Sprites/Default");
  shared->set("_Color", Color{1, 0, 0});
  SpriteRenderer& left = addSprite(white, {-12, 0, 0});
  SpriteRenderer& right = addSprite(white, {12, 0, 0});
  left.setSharedMaterial(shared);
  right.setSharedMaterial(shared);
  EXPECT_EQ(pixel(-12, 0), red);

  left.properties.set("_Color", Color{0, 0, 1});
  EXPECT_EQ(left.properties.get<Color>("_Color"), (Color{0, 0, 1}));
  EXPECT_EQ(pixel(-12, 0), blue);
  EXPECT_EQ(pixel(12, 0), red);
  left.properties.remove("_Color");
  EXPECT_EQ(pixel(-12, 0), red);

  left.ownMaterials().front()->set("_Color", Color{0, 1, 0});
  EXPECT_EQ(pixel(-12, 0), green);
  EXPECT_EQ(pixel(12, 0), red);
  EXPECT_EQ(left.sharedMaterial(), shared);
  left.setSharedMaterial(shared);
  EXPECT_EQ(pixel(-12, 0), red);
}

// Fills the screen, but for what two panels cut off.
struct Clipped : Component {
  Clip outer{.area = {-20, -20, 30, 40}}, inner{.area = {-10, -10, 60, 20}, .outer = &outer};
  void OnDraw(RenderQueue& queue) override {
    const auto quad = queue.addQuads(1, {.clip = &inner}, {});
    const std::array<Vec2, 4> corners{Vec2(-32, -32), Vec2(-32, 32), Vec2(32, 32), Vec2(32, -32)};
    for (int i = 0; i < 4; ++i) quad[i] = {Vec3(corners[i], 0), {0, 0}, white};
  }
};

TEST_F(DrawingTest, PanelsCutOffWhatLiesOutsideOfAllOfThem) {
  Clipped& clipped = engine.scene().create("clipped").add<Clipped>();
  EXPECT_EQ(pixel(-9, 9), white);
  EXPECT_EQ(pixel(9, -9), white);
  EXPECT_EQ(pixel(-12, 0), black) << "outside the inner one";
  EXPECT_EQ(pixel(12, 0), black) << "outside the outer one";

  clipped.inner.softness = {0, 10};
  EXPECT_EQ(pixel(0, 0).r, 242) << "half a pixel below the middle";
  EXPECT_NEAR(pixel(0, 5).r, 115, 1);
  clipped.outer.toPanel[3] = Vec4(20, 0, 0, 1);  // the panel stands further left
  EXPECT_EQ(pixel(0, 0), black);
}

TEST_F(DrawingTest, ATextureCanChangeInPart) {
  SpriteRenderer& sprite = addSprite({red, red, red, red}, {0, 0, 0});
  Texture& texture = *sprite.sprite->texture;
  EXPECT_EQ(pixel(5, 5), red);
  texture.setPixels({0, 1}, {{1, 1}, {blue}});
  texture.setPixels({1, 1}, {{1, 1}, {green}});
  EXPECT_EQ(pixel(-5, 5), blue);
  EXPECT_EQ(pixel(5, 5), green);
  EXPECT_EQ(pixel(5, -5), red);
  texture.setPixels({0, 0}, {{1, 2}, {white, {0, 0, 0, 0}}});
  EXPECT_EQ(pixel(-5, -5), white);
  EXPECT_EQ(pixel(-5, 5), black);
  EXPECT_EQ(pixel(5, 5), green);
  EXPECT_THROW(texture.setPixels({1, 1}, {{2, 1}, {red, red}}), RangeError);
}

struct TargetChanger : Component {
  void OnBeforeDraw(Camera& camera) override { camera.target = std::make_shared<RenderTarget>(IVec2(8, 8)); }
};

TEST_F(DrawingTest, AShrunkPictureKeepsItsPartsInPlace) {
  // Odd at every size that it passes on its way down.
  Picture picture{{511, 511}, std::vector<Color32>(511 * 511, red)};
  for (int y = 0; y < 511; ++y) {
    for (int x = 256; x < 511; ++x) picture.at(x, y) = blue;
  }
  SpriteRenderer& sprite = addSprite(white, {0, 0, 0});
  sprite.sprite = std::make_shared<Sprite>(std::make_shared<Texture>(picture));
  sprite.sprite->pixelsPerUnit = 511.0f / 32;
  EXPECT_EQ(pixel(-2, 0), red);
  EXPECT_EQ(pixel(2, 0), blue);
  EXPECT_EQ(pixel(-15, -15), red);
  EXPECT_EQ(pixel(15, 15), blue);
}

TEST_F(DrawingTest, ACameraMayGetAnotherTargetWhileItDraws) {
  camera.target = std::make_shared<RenderTarget>(IVec2(16, 16));
  camera.object().add<TargetChanger>();
  addSprite(red, {0, 0, 0}, 60);
  engine.frame(0.1);
  engine.frame(0.1);
  EXPECT_EQ(camera.target->read().at(4, 4), Color32()) << "not drawn into yet";
}

TEST_F(DrawingTest, AbsurdParticlesHarmNobody) {
  auto& system = engine.scene().create("particles").add<ParticleSystem>();
  system.sprite = std::make_shared<Sprite>(Texture::white());
  system.rate = INFINITY;
  system.maximum = 20;
  system.life = {-INFINITY, INFINITY};
  system.sheet = {100'000, 100'000};
  system.playsFrames = true;
  system.colorOverLife = {Color(), Color()};
  for (const double delta : {0.0, 0.1, 0.0, 1.0}) engine.frame(delta);
  EXPECT_TRUE(system.isPlaying());
}

TEST_F(DrawingTest, AMeshHasOneMaterialForEachSubmesh) {
  auto& renderer = engine.scene().create("mesh").add<MeshRenderer>();
  renderer.object().transform().setPosition({0, 10, 0});
  renderer.mesh = std::make_shared<Mesh>();
  renderer.mesh->vertices = {{{-10, -10, 0}, {}, white},
                             {{10, -10, 0}, {}, white},
                             {{10, 10, 0}, {}, white},
                             {{-10, 10, 0}, {}, white}};
  renderer.mesh->submeshes = {{0, 1, 2}, {0, 2, 3}};
  const auto redOne = std::make_shared<Material>("Solid"), blueOne = std::make_shared<Material>("Solid");
  redOne->set("_Color", Color{1, 0, 0});
  blueOne->set("_Color", Color{0, 0, 1});
  renderer.setSharedMaterials({redOne, blueOne});
  EXPECT_EQ(pixel(5, 5), red);
  EXPECT_EQ(pixel(-5, 15), blue);
  EXPECT_EQ(renderer.bounds().max, Vec3(10, 20, 0));

  renderer.mesh->submeshes = {{0, 1, 7}};
  EXPECT_EQ(pixel(5, 5), black) << "a triangle without a vertex is refused";
}

TEST_F(DrawingTest, AReplacementShaderDrawsOnlyWhatHasTheTag) {
  SpriteRenderer& pickable = addSprite(white, {0, 0, 0});
  pickable.setSharedMaterial(std::make_shared<Material>("Sprites/Pickable"));
  pickable.properties.set("_PickColor", Color{0x30 / 255.0f, 0x10 / 255.0f, 0x20 / 255.0f});
  addSprite(red, {0, 0, 5});

  RenderTarget target({16, 16}, {.filter = Texture::Filter::point, .depth = false});
  camera.drawInto(target, Shader::named("PickColor").get(), "SelectPerPixel");
  const Picture block = target.read({6, 6}, {4, 4});
  EXPECT_EQ(block.at(2, 2), (Color32{0x30, 0x10, 0x20, 255}));
  EXPECT_EQ(target.read({-2, 0}, {4, 4}).at(0, 0), (Color32{0, 0, 0, 0})) << "outside";
  EXPECT_EQ(target.read({-2, 0}, {4, 4}).at(2, 0), black);

  // A single pixel of the same picture.
  RenderTarget one({1, 1}, {.filter = Texture::Filter::point, .depth = false});
  camera.aspect = 1;
  const auto only = [&](float x, float y) {
    camera.viewport = {-x, -y, 16, 16};
    camera.drawInto(one, Shader::named("PickColor").get(), "SelectPerPixel");
    return one.read().at(0, 0);
  };
  EXPECT_EQ(only(8, 8), (Color32{0x30, 0x10, 0x20, 255}));
  EXPECT_EQ(only(0, 0), black);
}

TEST_F(DrawingTest, ACameraDrawsIntoATextureThatOthersShow) {
  addSprite(red, {0, 0, 0}).object().setLayer(layerNamed("GameEntities"));
  Camera& other = addCamera();
  other.depth = -1;
  other.cullingMask = LayerMask::of({"GameEntities"});
  other.background = {0, 1, 0, 1};
  other.target = std::make_shared<RenderTarget>(IVec2(32, 32));
  camera.cullingMask = LayerMask::of({"Default"});
  SpriteRenderer& mirror = engine.scene().create("mirror").add<SpriteRenderer>();
  mirror.sprite = std::make_shared<Sprite>(other.target->texture());
  mirror.sprite->pixelsPerUnit = 1;
  EXPECT_EQ(pixel(0, 0), red);
  EXPECT_EQ(pixel(12, 0), green);
  EXPECT_EQ(pixel(20, 0), black);
}

TEST_F(DrawingTest, ACamerasEffectChangesWhatIsDrawnSoFar) {
  addSprite(red, {0, 0, 0}, 100);
  camera.effect = std::make_shared<Material>("CameraLens");
  camera.effect->set("_LensDiameter", 0.5f);
  camera.effect->set("_FadeDiameter", 0.5f);
  camera.effect->set("_LensBlockingColor", Color{0, 0, 1, 1});
  EXPECT_EQ(pixel(0, 0), red);
  EXPECT_EQ(pixel(0, 14), red);
  EXPECT_EQ(pixel(0, 18), blue);
  EXPECT_EQ(pixel(-30, -30), blue);

  Camera& above = addCamera();
  above.clear = Camera::Clear::depth;
  above.depth = 1;
  EXPECT_EQ(pixel(-30, -30), red) << "a later camera draws over it";
  camera.effect.reset();
  above.object().destroy();
  EXPECT_EQ(pixel(0, 18), red);
}

TEST_F(DrawingTest, NeighboursOfOneMaterialShareACall) {
  std::vector<std::shared_ptr<Material>> materials(20);
  for (auto& material : materials) material = std::make_shared<Material>("Sprites/Default");
  const auto sprite = std::make_shared<Sprite>(Texture::white());
  for (int i = 0; i < 3000; ++i) {
    auto& renderer = engine.scene().create("sprite").add<SpriteRenderer>();
    renderer.sprite = sprite;
    renderer.sortingOrder = i % 20;
    renderer.setSharedMaterial(materials[i % 20]);
  }
  engine.frame(0.1);
  EXPECT_EQ(engine.graphics().drawCalls(), 20);
}

TEST_F(DrawingTest, APackedPictureIsUnpackedForWhoeverDrawsOrReadsIt) {
  const Picture picture{{2, 2}, {red, blue, white, green}};
  const std::vector<std::byte> png = encodePng(picture);
  const auto texture = Texture::packed(png);
  texture->setFilter(Texture::Filter::point);
  addSprite(red, {0, 0, 0}).sprite->texture = texture;
  EXPECT_EQ(texture->size(), picture.size);
  EXPECT_EQ(pixel(-5, -5), red);
  EXPECT_EQ(pixel(5, 5), green);
  EXPECT_EQ(texture->picture(), picture) << "also after it was drawn";
  texture->setPicture({{1, 1}, {blue}});
  EXPECT_EQ(pixel(5, 5), blue);

  EXPECT_FALSE(Texture::packed(std::span(png).first(10)));
  const auto damaged = Texture::packed(std::span(png).first(png.size() / 2));
  EXPECT_TRUE(!damaged || damaged->picture().pixels.empty());
}

TEST_F(DrawingTest, ATransitionCoversTheScreenAndSaysWhenItIsGone) {
  addSprite(red, {0, 0, 0});
  engine.frame(0.1);
  std::string steps;
  struct Listener : Tracked {
  } listener;
  engine.graphics().transitionComplete.subscribe(&listener, [&] { steps += "complete"; });
  ScreenTransition::start(engine.scene(), "FadeTransition", [&](ScreenTransition& transition) -> Routine<> {
    transition.material().set("_Color", Color{0, 0, 1});
    co_await transition.progress(0.5);
    steps += "covered ";
    transition.clearPicture();
    co_await transition.progress(0.5, ScreenTransition::Direction::back);
  });
  engine.scene().find("sprite")->destroy();
  EXPECT_EQ(pixel(0, 0), (Color32{204, 0, 51, 255})) << "the captured frame, on its way to blue";
  for (int i = 0; i < 4; ++i) engine.frame(0.1);
  EXPECT_EQ(pixel(0, 0), blue);
  EXPECT_EQ(steps, "covered ");
  for (int i = 0; i < 8; ++i) engine.frame(0.1);
  EXPECT_EQ(steps, "covered complete");
  EXPECT_EQ(pixel(0, 0), black);
}

// Sparks, mesh and clipped things in one picture, from a fresh engine each time.
Picture sparks() {
  Engine engine{{.display = EngineOptions::Display::offscreen, .size = {256, 256}}};
  SceneObject& eye = engine.scene().create("camera");
  eye.transform().setPosition({0, 0, 10});
  eye.add<Camera>();
  auto& system = engine.scene().create("sparks").add<ParticleSystem>();
  system.sprite = std::make_shared<Sprite>(Texture::white());
  system.rate = 200;
  system.speed = {2, 5};
  system.gravity = {0, -3, 0};
  system.size = {0.1f, 0.3f};
  system.spin = {-90, 90};
  system.colorOverLife = {{1, 1, 0, 1}, {1, 0, 0, 0}};
  for (int i = 0; i < 30; ++i) engine.frame(1 / 30.0);
  return engine.graphics().screenshot();
}

TEST(PictureTest, TheSameFramesGiveTheSamePicture) {
  const Picture first = sparks();
  EXPECT_GT(std::ranges::count_if(first.pixels, [](Color32 pixel) { return pixel.r > 100; }), 500);
  EXPECT_TRUE(first == sparks());
}

TEST_F(DrawingTest, ContentBringsShadersThatKnowTheTime) {
  SpriteRenderer& sprite = addSprite(white, {0, 0, 0});
  const auto shader = Shader::read("blink", R"(
#pragma tag Blinking
#pragma default _Speed 1
uniform float _Speed;
vec4 shade() { return vec4(fract(_Time * _Speed) < 0.5 ? 1.0 : 0.0, 0.0, 0.0, 1.0); }
)");
  EXPECT_TRUE(shader->hasTag("Blinking"));
  sprite.setSharedMaterial(std::make_shared<Material>(shader));
  engine.frame(0.1);
  EXPECT_EQ(pixel(0, 0), red);
  engine.frame(0.5);
  EXPECT_EQ(pixel(0, 0), black);
  sprite.sharedMaterial()->set("_Speed", 0.1f);
  EXPECT_EQ(pixel(0, 0), red);
  EXPECT_THROW(Shader::read("odd", "#pragma surface wet"), FormatError);
}

}  // namespace
}  // namespace quav
