#include "anim_maker.h"
#include "engine/assets/assets.h"
#include "engine/assets/json_text.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "media/anim2d/anim_2d_material_cache.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "media/anim2d/particle_scaling.h"
#include "media/anim2d/small_animations.h"
#include "media/picking/mesh_renderer_touchable.h"
#include "media/picking/pick_id_generator.h"
#include "media/picking/select_per_pixel_manager.h"

namespace quav {
namespace {

constexpr Color32 clear{0, 0, 0, 0};

class AnimRendererTest : public testing::Test {
 public:
  Engine engine{{.display = EngineOptions::Display::offscreen, .size = {640, 360}}};
  std::shared_ptr<AnimData2D> data = animation({part("body", {0})}, {picture(red)});

  AnimRendererTest() {
    SceneObject& object = engine.scene().create("camera");
    object.setTag("MainCamera");
    object.transform().setPosition({0, 0, 10});
    auto& camera = object.add<Camera>();
    camera.orthographic = true;
    camera.orthographicSize = 1.8f;  // 100 pixels to a unit
    engine.scene().create("picking").add<SelectPerPixelManager>();
  }
  AnimRenderer2D& show(std::shared_ptr<AnimData2D> shown, Vec3 place = Vec3(0)) {
    SceneObject& object = engine.scene().create("monster");
    object.transform().setPosition(place);
    auto& renderer = object.add<AnimRenderer2D>();
    renderer.SetAnimData(std::move(shown));
    return renderer;
  }
  SceneObject* pick(float x, float y) {
    return SelectPerPixelManager::Instance()->SelectObject(nullptr, 320 + x * 100, 180 + y * 100);
  }
};

TEST_F(AnimRendererTest, WhoShowsTheSameSharesControllerMeshAndMaterial) {
  AnimRenderer2D &one = show(data), &two = show(data);
  const auto controllers = [] { return AnimController2DCache::Instance()->controllers().size(); };
  EXPECT_EQ(controllers(), 1u);
  EXPECT_EQ(one.AnimController(), two.AnimController());
  EXPECT_EQ(one.MeshRenderer()->mesh, two.MeshRenderer()->mesh);
  EXPECT_EQ(one.MeshRenderer()->sharedMaterial(), two.MeshRenderer()->sharedMaterial());
  EXPECT_NE(one.PickId(), two.PickId());

  two.setAnimProperties(AnimData2DProperties{.timeScale = 2});
  EXPECT_EQ(controllers(), 2u) << "faster is not the same";
  engine.frame(0.1);
  engine.frame(0.1);
  const float time = two.CurrentTime();
  ASSERT_GT(time, 0);
  two.setTintColor({1, 0.5f, 1, 1});
  EXPECT_EQ(two.CurrentTime(), time) << "another colour is no new beginning";
  EXPECT_NE(one.MeshRenderer()->sharedMaterial(), two.MeshRenderer()->sharedMaterial());
  const auto& texture = data->Images[0]->texture;
  EXPECT_EQ(Anim2DMaterialCache::ContainsTexture(texture), 2);

  two.object().setActive(false);
  EXPECT_EQ(controllers(), 1u);
  EXPECT_EQ(Anim2DMaterialCache::ContainsTexture(texture), 1);
  two.object().setActive(true);
  EXPECT_EQ(two.TimeScale(), 2);
  one.object().destroyNow();
  two.MeshRenderer()->destroy();
  engine.frame(0.1);
  two.object().destroyNow();
  EXPECT_EQ(controllers(), 0u);
  EXPECT_EQ(Anim2DMaterialCache::ContainsTexture(texture), 0);
}

TEST_F(AnimRendererTest, OnlyTheOwnerMovesAControllerOfItsOwn) {
  const auto own = AnimController2D::Create();
  AnimRenderer2D& renderer = show(nullptr);
  renderer.SetAnimData(data, AnimRenderer2D::DEFAULT_START_TIME, own);
  AnimRenderer2D& shared = show(data);
  for (int i = 0; i < 10; ++i) engine.frame(0.05);
  EXPECT_NEAR(own->CurrentTime(), 0.5f, 0.001);
  EXPECT_NEAR(shared.CurrentTime(), 0.5f, 0.051) << "moves in every other frame";
  renderer.SetAnimData(data);
  EXPECT_EQ(own.use_count(), 1) << "nobody holds on to it";
}

TEST_F(AnimRendererTest, MaterialsAreCountedByLook) {
  const MaterialProperties look{Shader::named("Anim2D/Normal"), data->Images[0]->texture, nullptr, Color(),
                                0};
  MaterialProperties nearly = look, later = look, empty = look;
  nearly.color.r -= 5e-6f;
  later.renderQueue = 1;
  empty.texture = nullptr;
  auto material = Anim2DMaterialCache::CreateMaterial(look);
  EXPECT_EQ(Anim2DMaterialCache::CreateMaterial(nearly), material);
  const auto other = Anim2DMaterialCache::CreateMaterial(later);
  EXPECT_EQ(other->renderQueue(), material->renderQueue() + 1);
  EXPECT_EQ(Anim2DMaterialCache::CreateMaterial(empty), nullptr);
  material.reset();
  EXPECT_EQ(Anim2DMaterialCache::ContainsTexture(look.texture), 1);
}

TEST_F(AnimRendererTest, TheFirstFrameAlreadyStandsOnItsBaseline) {
  AnimRenderer2D& renderer = show(nullptr);
  renderer.BakedBaseline = true;
  renderer.SetAnimData(
      animation({part("body", {0}, {100, 50}), part("controlpoint_baseline", {}, {100, 0})}, {picture(red)}));
  EXPECT_EQ(renderer.MeshRenderer()->mesh->vertices[0].position, Vec3(-0.5f, 0.5f, 0));
}

TEST_F(AnimRendererTest, ParticlesFollowTheirOwnNode) {
  const std::string_view text =
      R"({ "components": { "ParticleSystem": { "rate": 10, "playsAtStart": false } } })";
  const auto sparks = std::make_shared<Template>("sparks", parseJson(std::as_bytes(std::span(text))),
                                                 engine.assets().componentTypes(), engine.assets());
  Node without = part("without"), smoke = part("smoke", {}, {50, 100});
  smoke.ParticleSystemTemplate = sparks;
  smoke.BezierFramesTypes[Node::EmissionRate] = {
      {0, 0.0001f, KeyType::Step}, {1, 0.5f, KeyType::Step}, {2, 0.5f}};
  setChannel(smoke, Node::Opacity, 50);
  data->ParticleNodes = {without, smoke};
  AnimRenderer2D& renderer = show(nullptr);
  const auto own = AnimController2D::Create();
  renderer.SetAnimData(data, 0, own);
  auto* system = renderer.object().getInChildren<ParticleSystem>(Inactive::include);
  ASSERT_NE(system, nullptr);
  EXPECT_EQ(renderer.object().children().size(), 1u);
  EXPECT_FALSE(system->object().isActive());
  own->OnFrame(1.5f);
  EXPECT_TRUE(system->isPlaying());
  EXPECT_FLOAT_EQ(system->rate, 5);
  EXPECT_FLOAT_EQ(system->startColor.a, 0.5f);
  EXPECT_FLOAT_EQ(system->object().transform().position().y, 2);
}

TEST_F(AnimRendererTest, AChainPlaysOneAfterAnother) {
  data->Looping = true;
  const auto second = animation({});
  AnimRenderer2D& renderer = show(nullptr);
  renderer.object().add<AnimChainer>().anims = {data, second};
  const auto shownAfter = [&](int frames) {
    while (frames-- > 0) engine.frame(0.1);
    return renderer.AnimData();
  };
  EXPECT_EQ(shownAfter(15), data);
  EXPECT_EQ(shownAfter(15), second);
  EXPECT_EQ(shownAfter(20), data);

  AnimRenderer2D& alone = show(nullptr);
  alone.object().add<AnimChainer>().anims = {second};
  std::set<float> times;
  for (int frame = 0; frame < 50; ++frame) {
    engine.frame(0.1);
    if (frame >= 30) times.insert(alone.CurrentTime());
  }
  EXPECT_GT(times.size(), 5u) << "a single one begins again";
}

TEST_F(AnimRendererTest, AStateCountsItsSecondsAndTellsItsEnd) {
  SceneObject& egg = engine.scene().create("egg");
  auto& animator = egg.add<Animator>();
  animator.setController(
      std::make_shared<AnimatorController>("egg", parseJson(std::as_bytes(std::span(std::string_view(R"({
    "parameters": { "Shaken": 0.0, "Open": "trigger" },
    "states": { "Shaking": {}, "Opening": {} },
    "always": [{ "to": "Opening", "when": { "Open": true } }] })"))))));
  auto& seconds = egg.add<UpdateFloatDeltaTime>();
  seconds.state = "Shaking";
  seconds.floats = {"Shaken"};
  auto& end = egg.add<OnAnimFinished>();
  end.state = "Shaking";
  int ended = 0;
  end.OnAnimationFinished.subscribe(&end,
                                    [&](Animator& of, const std::string&) { ended += &of == &animator; });
  for (int i = 0; i < 4; ++i) engine.frame(0.5);
  const double shaken = animator.number("Shaken");
  EXPECT_NEAR(shaken, 2, 0.5);
  EXPECT_EQ(ended, 0);
  animator.setTrigger("Open");
  engine.frame(0.5);
  EXPECT_EQ(ended, 1);
  const double all = animator.number("Shaken");
  for (int i = 0; i < 4; ++i) engine.frame(0.5);
  EXPECT_EQ(animator.number("Shaken"), all);
  EXPECT_EQ(ended, 1);
}

// --- picking

TEST_F(AnimRendererTest, AMeshCanBePickedToo) {
  const MeshRenderer& drawn = *show(data).MeshRenderer();
  SceneObject& stone = engine.scene().create("stone");
  stone.transform().setPosition({2, 0, 0});
  auto& renderer = stone.add<MeshRenderer>();
  renderer.mesh = drawn.mesh;
  renderer.setSharedMaterials(drawn.sharedMaterials());
  auto& touchable = stone.add<MeshRendererTouchable>();
  engine.frame(0.1);
  EXPECT_EQ(pick(2.25f, -0.25f), &stone);
  EXPECT_EQ(pick(-2, 0), nullptr);
  touchable.destroy();
  engine.frame(0.1);
  EXPECT_EQ(pick(2.25f, -0.25f), nullptr);
}

TEST_F(AnimRendererTest, TheVisiblePixelIsPicked) {
  // A frame around nothing: its middle shows what stands behind.
  const auto frame = picture(red);
  Picture pixels = frame->texture->picture();
  for (int y = 10; y < 40; ++y) {
    for (int x = 10; x < 40; ++x) pixels.at(x, y) = clear;
  }
  frame->texture->setPicture(pixels);
  SceneObject& behind = show(data).object();
  SceneObject& front = show(animation({part("frame", {0})}, {frame}), {0.5f, 0, 1}).object();
  EXPECT_EQ(pick(0.1f, 0), &front);
  EXPECT_EQ(pick(0.35f, 0), &behind);
  EXPECT_EQ(pick(0.65f, 0), nullptr);
  EXPECT_EQ(pick(0.9f, 0), &front);
  EXPECT_EQ(pick(-9, 0), nullptr) << "outside of the screen";
  front.setActive(false);
  EXPECT_EQ(pick(0.1f, 0), &behind);
}

TEST_F(AnimRendererTest, IdsAreGivenAgainTheLastFirst) {
  std::vector<SceneObject*> objects;
  std::vector<PickId> ids;
  for (int i = 0; i < 16; ++i) {
    objects.push_back(&engine.scene().create("object"));
    ids.push_back(PickIDGenerator::GenerateIDForObject(objects.back()));
  }
  EXPECT_EQ(*ids[0], 0x10u);
  EXPECT_EQ(*ids[14], 0xF0u);
  EXPECT_EQ(*ids[15], 0x1000u);
  EXPECT_EQ(PickIDGenerator::GenerateIDForObject(objects[3]), ids[3]) << "one that has an id keeps it";
  ids[1].reset();
  ids[2].reset();
  ids[1] = PickIDGenerator::GenerateIDForObject(objects[1]);
  ids[2] = PickIDGenerator::GenerateIDForObject(objects[2]);
  EXPECT_EQ(*ids[1], 0x30u);
  EXPECT_EQ(*ids[2], 0x20u);
  EXPECT_EQ(PickIDGenerator::FindObjectFromID(0x20), objects[2]);
  EXPECT_THROW(PickIDGenerator::GenerateIDForObject(nullptr), ArgumentError);
}

TEST(PickColor, IsReadBackDespiteSmallErrors) {
  EXPECT_EQ(toColor32(PickIDGenerator::renderid_2_color(0x102030)), (Color32{0x30, 0x10, 0x20, 255}));
  EXPECT_EQ(PickIDGenerator::color_2_renderid({0x2E, 0x12, 0x1F, 255}), 0x102030u);
  EXPECT_EQ(PickIDGenerator::color_2_renderid({7, 7, 7, 255}), 0u);
  EXPECT_EQ(PickIDGenerator::color_2_renderid({8, 0, 0, 255}), 0x10u);
}

// Particles may share a material, and two cameras may see them.
TEST_F(AnimRendererTest, ParticlesTellTheirShaderOfThemselvesAndOfWhoLooks) {
  const auto material = std::make_shared<Material>(Shader::read("places", R"(
uniform vec4 _Center;
uniform vec4 _Scaling;
uniform mat4 _Camera;
vec4 shade() { return vec4(-_Center.x * 0.2, _Scaling.x, _Camera[3].x * 0.2, 1.0); }
)"));
  const auto add = [&](float x, float scale) {
    auto& particles = engine.scene().create("particles").add<ParticleSystem>();
    particles.object().transform().setPosition({x, 0, 0});
    particles.sprite = std::make_shared<Sprite>(Texture::white());
    particles.setSharedMaterial(material);
    particles.speed = {0, 0};
    particles.size = {0.5f, 0.5f};
    particles.object().add<ParticleScaling>().Scale.x = scale;
  };
  add(-2, 1);
  add(-1, 0.6f);
  auto& right = engine.scene().create("right camera").add<Camera>();
  right.copySettings(*Camera::main(engine.scene()));
  right.object().transform().setPosition({-2, 0, 10});
  right.viewport = {0.5f, 0, 0.5f, 1};
  right.depth = 1;
  for (int i = 0; i < 20; ++i) engine.frame(0.1);
  const Picture picture = engine.graphics().screenshot();
  EXPECT_EQ(picture.at(120, 180), (Color32{102, 255, 0, 255}));
  EXPECT_EQ(picture.at(220, 180), (Color32{51, 153, 0, 255}));
  EXPECT_EQ(picture.at(480, 180), (Color32{102, 255, 102, 255}));
  EXPECT_EQ(picture.at(580, 180), (Color32{51, 153, 102, 255}));
}

}  // namespace
}  // namespace quav
