#include "app/game_fixture.h"
#include "engine/assets/json_text.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/mesh_renderer.h"
#include "engine/graphics/renderers/particle_system.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/graphics/shaders/material.h"
#include "island/camera_scroller.h"
#include "island/overlay/scene_object_follow_anim_node.h"
#include "island/scene_effects.h"
#include "island/scene_object_selection.h"
#include "media/anim2d/anim_maker.h"
#include "model/catalogue/entities/decoration_static.h"

namespace quav {
namespace {

// What the content puts into scenes.
class SceneComponentsTest : public GameFixture {
 public:
  SceneObject& make(const char* name) { return engine.scene().create(name); }
};

TEST_F(SceneComponentsTest, AnimationsSetOffParticlesAndDevelopersToolsAreGone) {
  SceneObject& fountain = make("Fountain");
  auto& particles = fountain.add<ParticleSystem>();
  particles.stop();
  auto& play = fountain.add<PlayParticleSystem>();
  play.PlayB();
  EXPECT_FALSE(particles.isPlaying());
  play.Play();
  EXPECT_TRUE(particles.isPlaying());

  make("Ruler").add<DevelopmentOnly>();
  EXPECT_EQ(find("Ruler"), nullptr);
}

TEST_F(SceneComponentsTest, ALensHidesWhatLiesAroundIt) {
  SceneObject& eye = make("Eye");
  auto& camera = eye.add<Camera>();
  camera.background = {1, 1, 1, 1};
  auto& lens = eye.add<CameraLensEffect>();
  lens.lensDiameter = 0.5f;
  lens.fadeDiameter = 0.6f;
  lens.lensBlockingColor = {1, 0, 0, 1};
  run(0.1);
  const Picture seen = engine.graphics().screenshot();
  EXPECT_EQ(seen.at(640, 360), (Color32{255, 255, 255, 255}));
  EXPECT_EQ(seen.at(100, 100), (Color32{255, 0, 0, 255}));
}

TEST_F(SceneComponentsTest, AnEffectMaySeeHowFarAwayThingsAre) {
  SceneObject &eye = make("Eye"), &star = make("Star");
  auto& camera = eye.add<Camera>();
  camera.orthographic = true;
  camera.nearPlane = 0;
  camera.farPlane = 10;
  camera.effect = std::make_shared<Material>(Shader::read("Depth", R"(
    uniform sampler2D _CameraDepthTexture;
    vec4 shade() { return texture(_CameraDepthTexture, _uv); })"));
  star.add<SpriteRenderer>().sprite = engine.assets().find<Sprite>("ui/icon_star");
  star.transform().setPosition({0, 0, -4});
  star.transform().setScale(Vec3(0.03f));
  auto& settings = eye.add<Brindlewump::CameraSettings>();
  const auto red = [&](int x, int y) { return int{engine.graphics().screenshot().at(x, y).r}; };
  EXPECT_NEAR(red(640, 360), 0.4 * 255, 1);
  EXPECT_EQ(red(100, 100), 255);
  settings.setDepthTextureMode(Camera::DepthTextureMode::None);
  EXPECT_EQ(red(640, 360), 255);
}

TEST_F(SceneComponentsTest, AFocalPointMovesTheWayItFaces) {
  auto& point = make("Focal point").add<CameraFocalPoint>();
  Transform& place = point.object().transform();
  place.setRotation(glm::angleAxis(glm::radians(90.0f), Vec3(0, 1, 0)));
  EXPECT_TRUE(point.Move(1, 2));
  EXPECT_LT(glm::distance(place.position(), Vec3(2, 0, -1)), 1e-5f);
}

TEST_F(SceneComponentsTest, ABadgeRidesOnAPartOfAMonster) {
  SceneObject& monster = make("Monster");
  auto& renderer = monster.add<AnimRenderer2D>();
  auto& view = monster.add<UIGameEntity>();
  renderer.SetAnimData(engine.assets().find<AnimData2D>("monsters/bombu/hold"));
  SceneObject& badge = engine.scene().create("Badge", &monster);
  badge.add<SpriteRenderer>().sprite = engine.assets().find<Sprite>("ui/icon_star");
  auto& follower = badge.add<SceneObjectFollowAnimNode>();
  follower.targetEntity = view;
  follower.nodeString = "arm_left";
  const auto placeAfter = [&](double seconds) {
    run(seconds);
    return badge.transform().position();
  };
  const Vec3 first = placeAfter(0.1);
  EXPECT_GT(glm::length(first), 0.1f);
  EXPECT_NE(placeAfter(0.5), first);
  renderer.SetAnimData(engine.assets().find<AnimData2D>("monsters/pipfrond/idle"));  // which has no such part
  const Vec3 last = placeAfter(0.1);
  EXPECT_EQ(placeAfter(0.5), last);
}

// The catalogue gives it the sunset, which only the shader of one part asks for.
TEST_F(SceneComponentsTest, WhatIsSelectedPulsesButForWhatHasALookOfItsOwn) {
  const std::string_view text = R"({ "components": {
    "AnimRenderer2D": {}, "UIGameEntity": {}, "UIEntityTouchable": {
      "selectShaderMap": "world/selected", "movingShaderMap": "world/selected" } } })";
  const Template lamp("Lamp", parseJson(std::as_bytes(std::span(text))), engine.assets().componentTypes(),
                      engine.assets());
  auto& view = lamp.copy(engine.scene()).require<UIGameEntity>();
  DecorationStatic entry;
  const auto sunset = picture(red)->texture;
  entry.shaderTextures = {{"_Gradient", sunset}};
  view.Init(entry);
  Node light = part("light", {0});
  light.RenderTypeShader = Shader::read("Sunset", R"(
    uniform sampler2D _Gradient;
    vec4 shade() { return texture(_Gradient, _uv); })");
  auto& renderer = view.object().require<AnimRenderer2D>();
  renderer.SetAnimData(animation({part("pole", {0}), light}, {picture(blue)}));

  const auto expectLook = [&](const std::string& shaderOfPole) {
    const auto& materials = renderer.MeshRenderer()->ownMaterials();
    ASSERT_EQ(materials.size(), 2u);
    EXPECT_EQ(materials[0]->shader()->name(), shaderOfPole);
    EXPECT_EQ(materials[1]->shader(), light.RenderTypeShader);
    EXPECT_EQ(materials[1]->get<std::shared_ptr<Texture>>("_Gradient"), sunset);
  };
  expectLook("Anim2D/Normal");
  view.onSelectEvent();
  run(0.1);
  expectLook("selected");
  const auto fade = [&] { return renderer.MeshRenderer()->ownMaterials()[0]->get<float>("_Fade"); };
  const float before = fade();
  run(0.2);
  EXPECT_NE(fade(), before);
  view.onStartMovingEvent();
  expectLook("selected");
  view.onStopMovingEvent();  // ends both
  expectLook("Anim2D/Normal");
  view.onDeselectEvent();
  expectLook("Anim2D/Normal");
  view.object().destroy();  // before the entry
  run(0.1);
}

TEST_F(SceneComponentsTest, AViewOfOneMeshPulsesAndSpringsToo) {
  const std::string_view text = R"({
    "components": {
      "UIGameEntity": {},
      "UIMeshRendererTouchable": {
        "selectShaderMap": "world/selected", "modelRoot": "Model", "meshRenderer": "Model:MeshRenderer" } },
    "children": [{ "name": "Model", "components": { "MeshRenderer": { "materials": ["world/pickable"] } } }] })";
  const Template stone("Stone", parseJson(std::as_bytes(std::span(text))), engine.assets().componentTypes(),
                       engine.assets());
  auto& view = stone.copy(engine.scene()).require<UIGameEntity>();
  const SceneObject& model = *view.object().find("Model");
  const auto shader = [&] { return model.require<MeshRenderer>().sharedMaterial()->shader()->name(); };
  const std::string own = shader();
  run(0.1);
  view.onSelectEvent();
  run(0.1);
  EXPECT_EQ(shader(), "selected");
  EXPECT_NE(model.transform().scale(), Vec3(1));
  run(1);
  EXPECT_EQ(model.transform().scale(), Vec3(1));
  view.onDeselectEvent();
  EXPECT_EQ(shader(), own);
}

// A collider beside the view that it belongs to.
TEST_F(IslandFixture, AColliderElsewhereStandsForItsViewUnlessAnotherIsMoved) {
  UIGameEntity& own =
      first(GameServerState::Instance().activePlayer->getIslandItems(coreIslandId())[0]->staticData.Id());
  UIGameEntity* other = nullptr;
  for (UIGameEntity* view : grid().all<UIGameEntity>()) {
    if (view != &own) other = view;
  }
  ASSERT_TRUE(other);
  SceneObject& sign = engine.scene().create("Sign");
  auto& collider = sign.add<BoxCollider>();
  sign.add<SceneObjectSelectionRelay>().gameEntity = own;
  run(0.1);
  EXPECT_EQ(SceneObjectSelection::viewOf(&sign), &own);
  grid().GridObjectLifted(own);
  EXPECT_TRUE(collider.enabled());
  grid().GridObjectLifted(*other);
  EXPECT_FALSE(collider.enabled());
  grid().ObjectPlacementSubmission({.Ent = own});
  EXPECT_FALSE(collider.enabled());
  grid().ObjectPlacementSubmission({.Ent = *other});
  EXPECT_TRUE(collider.enabled());
}

}  // namespace
}  // namespace quav
