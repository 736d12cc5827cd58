#include "engine/physics/physics.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace quav {
namespace {

class PhysicsTest : public testing::Test {
 public:
  BoxCollider& box(std::string name, Vec3 position, Vec3 size = Vec3(1)) {
    SceneObject& object = engine.scene().create(std::move(name));
    object.transform().setPosition(position);
    auto& collider = object.add<BoxCollider>();
    collider.setSize(size);
    return collider;
  }
  // The names of all that a ray down the z axis meets, the nearest first.
  std::string met(RayLimits limits = {}) {
    auto hits = engine.physics().castAll(ray, limits);
    std::ranges::sort(hits, {}, &RayHit::distance);
    std::string names;
    for (const RayHit& hit : hits) names += hit.object().name();
    const auto nearest = engine.physics().cast(ray, limits);
    EXPECT_EQ(nearest ? nearest->object().name() : "", names.substr(0, 1));
    return names;
  }

  Engine engine;
  const Ray ray{{0, 0, 10}, {0, 0, -1}};
};

TEST_F(PhysicsTest, MeetsByLayerAndLength) {
  box("b", {0, 0, 0});
  box("a", {0.4f, 0, 5}).object().setLayer(layerNamed("HUD"));
  box("c", {0, 0, -5});
  box("x", {0.6f, 0, 2});  // beside
  box("y", {0, 0, 20});    // behind
  box("z", {0, 0, 3}).object().setLayer(layerNamed("Ignore Ray Casts"));

  EXPECT_EQ(met(), "abc");
  EXPECT_EQ(met({.layers = LayerMask::of({"HUD"})}), "a");
  EXPECT_EQ(met({.layers = LayerMask::of({"Default"})}), "bc");
  EXPECT_EQ(met({.length = 9.6f}), "ab");
  EXPECT_EQ(met({.layers = LayerMask::of({"Default"}), .length = 9.4f}), "");

  const auto hit = engine.physics().cast(ray);
  ASSERT_TRUE(hit);
  EXPECT_FLOAT_EQ(hit->distance, 4.5f);
  EXPECT_EQ(hit->point, Vec3(0, 0, 5.5f));
}

TEST_F(PhysicsTest, FollowsItsObjectAtOnce) {
  BoxCollider& collider = box("a", {5, 0, 0}, {1, 1, 0});  // flat, like a widget's
  SceneObject& parent = engine.scene().create("parent");
  collider.object().setParent(&parent);
  EXPECT_EQ(met(), "");
  parent.transform().setPosition({-5, 0, 0});
  EXPECT_EQ(met(), "a");
  parent.transform().setScale(Vec3(1.2f));  // now from 0.4 to 1.6
  EXPECT_EQ(met(), "");
  collider.setCenter({-1, 0, 0});
  EXPECT_EQ(met(), "a");
  parent.transform().setScale(Vec3(0));
  EXPECT_EQ(met(), "");
  parent.transform().setScale(Vec3(1));
  parent.transform().setAngles({0, 0, 45});
  collider.setCenter({});
  collider.object().transform().setPosition({0, 0, 0});
  parent.transform().setPosition({0.6f, 0, 0});  // a corner points at the ray
  EXPECT_EQ(met(), "a");
  EXPECT_NEAR(collider.worldBounds().size().x, std::sqrt(2.0f), 1e-5);
}

TEST_F(PhysicsTest, WhatIsOffOrLeavingIsNotMet) {
  BoxCollider& collider = box("a", {});
  collider.setEnabled(false);
  EXPECT_EQ(met(), "");
  collider.setEnabled(true);
  EXPECT_EQ(met(), "a");
  collider.object().setActive(false);
  EXPECT_EQ(met(), "");
  collider.object().setActive(true);
  collider.object().destroy();
  EXPECT_EQ(met(), "");
  engine.frame(0.1);
  EXPECT_EQ(met(), "");
}

TEST_F(PhysicsTest, GroundOfTriangles) {
  auto& ground = engine.scene().create("g").add<MeshCollider>();
  // A slope over the square from (0, 0) to (2, 2), rising with x.
  ground.setTriangles({{0, 0, 0}, {2, 0, 2}, {2, 2, 2}, {0, 2, 0}}, {0, 1, 2, 0, 2, 3});
  const auto height = [&](float x, float y) {
    const auto hit = engine.physics().cast({{x, y, 10}, {0, 0, -1}});
    return hit ? hit->point.z : -1;
  };
  EXPECT_FLOAT_EQ(height(1.5f, 0.5f), 1.5f);
  EXPECT_FLOAT_EQ(height(0.5f, 1.5f), 0.5f);
  EXPECT_EQ(height(2.1f, 1), -1);
  EXPECT_FALSE(engine.physics().cast({{1, 1, 10}, {0, 0, -1}}, {.length = 8.9f}));

  EXPECT_THROW(ground.setTriangles({{0, 0, 0}}, {0, 0, 1}), RangeError);
  EXPECT_THROW(ground.setTriangles({{0, 0, 0}}, {0, 0}), ArgumentError);
  EXPECT_EQ(height(1, 1), -1);
}

TEST(Plane, IsMetOnlyAhead) {
  const Ray down{{1, 5, 1}, {0, -1, 0}};
  EXPECT_EQ(distanceToPlane(down, {7, 2, 7}, {0, 1, 0}), 3);
  EXPECT_EQ(distanceToPlane(down, {7, 6, 7}, {0, 1, 0}), std::nullopt);
  EXPECT_EQ(distanceToPlane(down, {7, 2, 7}, {1, 0, 0}), std::nullopt);
}

}  // namespace
}  // namespace quav
