// What game code does with graphics must work where nothing is drawn: in tests and on a server.
#include "base/log.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/render_target.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/renderers/screen_transition.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

void expectNear(Vec3 actual, Vec3 expected) {
  EXPECT_LT(glm::distance(actual, expected), 0.001f) << actual.x << " " << actual.y << " " << actual.z;
}

TEST(HeadlessGraphicsTest, CamerasConvertBetweenWorldAndScreen) {
  Engine engine{{.size = {200, 100}}};
  SceneObject& object = engine.scene().create("camera");
  object.setTag("MainCamera");
  object.transform().setPosition({0, 0, 10});
  Camera& camera = object.add<Camera>();
  EXPECT_EQ(Camera::main(engine.scene()), &camera);
  camera.fieldOfView = 90;
  expectNear(camera.worldToScreen({0, 0, 0}), {100, 50, 10});
  expectNear(camera.worldToScreen({20, 10, 0}), {200, 100, 10});
  expectNear(camera.screenToWorld({0, 100, 5}), {-10, 5, 5});
  const Ray ray = camera.screenToRay({200, 50});
  expectNear(ray.at((0 - ray.origin.z) / ray.direction.z), {20, 0, 0});

  object.transform().setAngles({0, 90, 0});  // now it looks along -x
  expectNear(camera.worldToViewport({-4, 0, 10}), {0.5f, 0.5f, 4});

  camera.orthographic = true;
  camera.orthographicSize = 50;
  camera.viewport = {0.5f, 0, 0.5f, 1};
  expectNear(camera.worldToScreen({-4, 0, 10}), {150, 50, 4});
  expectNear(camera.viewportToWorld({0.5f, 1, 4}), {-4, 50, 10});
  camera.narrowestAspect = 2;
  expectNear(camera.viewportToWorld({0.5f, 1, 4}), {-4, 100, 10});
}

TEST(HeadlessGraphicsTest, EverythingExistsButIsNotDrawn) {
  Engine engine;
  SceneObject& object = engine.scene().create("all");
  object.add<Camera>().drawInto(*std::make_shared<RenderTarget>(IVec2(8, 8)));
  auto& sprite = object.add<SpriteRenderer>();
  sprite.sprite =
      std::make_shared<Sprite>(std::make_shared<Texture>(Picture{{2, 2}, std::vector<Color32>(4)}));
  sprite.setSharedMaterial(std::make_shared<Material>("Anim2D/Normal"));
  EXPECT_TRUE(sprite.sharedMaterial()->has("_Color"));
  EXPECT_FALSE(sprite.sharedMaterial()->has("_Gradient"));
  EXPECT_THROW(Shader::named("Nobody"), NotFoundError);

  bool covered = false;
  ScreenTransition::start(engine.scene(), "IslandTransitionRipple",
                          [&](ScreenTransition& cover) -> Routine<> {
                            co_await cover.progress(0.2);
                            covered = true;
                          });
  for (int i = 0; i < 5; ++i) engine.frame(0.1);
  EXPECT_TRUE(covered);
  EXPECT_EQ(engine.scene().find("Screen Transition"), nullptr);
  EXPECT_EQ(engine.graphics().screenshot().size, engine.options().size);
}

TEST(HeadlessGraphicsTest, ParticlesLiveAndDieWithTheirChildren) {
  Engine engine;
  SceneObject& parent = engine.scene().create("parent");
  auto& system = parent.add<ParticleSystem>();
  auto& below = engine.scene().create("below", &parent).add<ParticleSystem>();
  system.stop();
  system.looping = below.looping = false;
  system.duration = 0.25f;
  system.rate = 0;
  system.bursts = {{0, 5}};
  system.play();
  EXPECT_TRUE(below.isPlaying());
  for (int i = 0; i < 5; ++i) engine.frame(0.1);
  EXPECT_TRUE(!system.isPlaying() && system.isAlive());
  for (int i = 0; i < 10; ++i) engine.frame(0.1);
  EXPECT_FALSE(system.isAlive());
  EXPECT_TRUE(below.isAlive()) << "each counts for itself";
  system.stop();
  EXPECT_FALSE(below.isPlaying());
}

TEST(PngTest, ReadsWhatItWritesAndRefusesTheRest) {
  const Picture picture{
      {2, 3}, {{1, 2, 3, 4}, {5, 6, 7, 8}, {9, 9, 9, 0}, {255, 0, 0, 255}, {0, 1, 0, 1}, {7, 7, 7, 7}}};
  const std::vector<std::byte> bytes = encodePng(picture);
  EXPECT_EQ(decodePng(bytes), picture);

  Log::setPrinted(false);
  int lines = 0;
  struct Listener : Tracked {
  } listener;
  Log::onLog().subscribe(&listener, [&](const LogRecord&) { ++lines; });
  for (std::size_t length = 0; length + 12 < bytes.size(); ++length) {
    EXPECT_EQ(decodePng(std::span(bytes).first(length)), std::nullopt) << length;
  }
  EXPECT_EQ(lines, static_cast<int>(bytes.size()) - 12);
  for (std::size_t i = 0; i < bytes.size(); ++i) {  // whatever comes out, nothing breaks
    auto broken = bytes;
    broken[i] ^= std::byte{0xff};
    decodePng(broken);
  }
  Log::setPrinted(true);
}

TEST(PngTest, RefusesWhatFillsThePhone) {
  using namespace std::string_literals;
  const auto sizeOf = [](const std::string& height, const std::string& checksum) {
    const std::string png = "\x89PNG\r\n\x1A\n\0\0\0\rIHDR\0\0\x20\0\0\0"s + height + "\x08\6\0\0\0"s +
                            checksum + "\0\0\0\0IDAT\x35\xAF\6\x1E"s;
    return sizeOfPng(std::as_bytes(std::span(png)));
  };
  EXPECT_EQ(sizeOf("\x08\0"s, "\x8E\xF8\xBD\xA2"), IVec2(8192, 2048));
  EXPECT_EQ(sizeOf("\x08\1"s, "\x45\xA4\x6E\x07"), std::nullopt);
}

}  // namespace
}  // namespace quav
