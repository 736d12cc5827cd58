#include "anim_maker.h"
#include "engine/engine.h"
#include "media/anim2d/anim_controller_2d.h"

namespace quav {
namespace {

TEST(AnimController, TimeGoesRoundOrStaysAtTheEnd) {
  struct Case {
    float start, end;
    bool looping;
    float from, passes, speed, expected;
    bool done;
  };
  for (const Case& it : {
           Case{0, 2, true, 1.9f, 0.3f, 1, 0.2f, false},
           Case{0, 2, true, 1.9f, 1000.3f, 1, 0.2f, false},
           Case{-1, 2, true, 2, 0.2f, 1, 0.2f, false},  // what stands before 0 is seen once
           Case{0, 2, true, 0.1f, 0.3f, -1, 1.8f, false},
           Case{0, 2, false, 0, 2.5f, 1, 2, true},
           Case{0, 2, false, 1.5f, 2.5f, -1, 0, true},
           Case{0, 2, false, 1.5f, 2.5f, 0, 1.5f, false},
           Case{-2, -1, true, -1.5f, 3, 1, -1, false},  // no way to begin again
           Case{1, 1, true, 1, 3, 1, 1, false},
           Case{1, 1, true, 1, 3, -1, 1, false},
       }) {
    const auto data = animation({});
    data->StartTime = it.start, data->EndTime = it.end, data->Looping = it.looping;
    AnimController2D controller;
    controller.Init(data);
    controller.setCurrentTime(it.from);
    controller.TimeScale = it.speed;
    controller.OnFrame(it.passes);
    EXPECT_NEAR(controller.CurrentTime(), it.expected, 1e-3)
        << it.start << " to " << it.end << " at " << it.from;
    EXPECT_EQ(controller.IsAnimationDone(), it.done) << it.start << " to " << it.end << " at " << it.from;
  }
}

TEST(AnimController, AKeyCountsFromItsTimeOnUnlessItWasComeUponFromBefore) {
  Node node = part("steps");
  node.BezierFramesTypes[Node::PosX] = {
      {0, 10, KeyType::Step}, {1, 20, KeyType::Step}, {2, 30, KeyType::Step}};
  node.BezierFramesTypes[Node::PosY] = {{0.5f, 10}, {1.5f, 20}};
  node.BezierFramesTypes[Node::PosZ] = {};
  AnimController2D controller;
  controller.Init(animation({node}));
  struct Case {
    float time, step, linear;
  };
  for (const auto& it : {Case{0.5f, 10, 10}, Case{1, 10, 15}, Case{1.2f, 20, 17}, Case{1, 20, 15},
                         Case{0.9f, 10, 14}, Case{1.9f, 20, 20}, Case{2, 30, 20}, Case{0, 10, 10}}) {
    controller.setCurrentTime(it.time);
    EXPECT_FLOAT_EQ(controller.values(0)[Node::PosX], it.step) << it.time;
    EXPECT_FLOAT_EQ(controller.values(0)[Node::PosY], it.linear) << it.time;
    EXPECT_EQ(controller.values(0)[Node::PosZ], 0);
  }
}

TEST(AnimController, MovesThirtyTimesASecondAndLosesNoTime) {
  AnimController2D controller;
  controller.Init(animation({}));
  int moved = 0;
  for (int i = 0; i < 60; ++i) {
    controller.OnFrame(1 / 60.0f);
    moved += controller.isDirty();
  }
  EXPECT_NEAR(moved, 30, 1);
  EXPECT_NEAR(controller.CurrentTime(), 1, 0.02);
}

TEST(AnimController, BeginsAnewWithEachAnimation) {
  AnimController2D controller;
  controller.Init(animation({part("one", {0})}, {picture(red)}));
  const std::weak_ptr<Mesh> first = controller.Mesh();
  controller.ForceIgnoreLoop = true;
  const auto next = animation({part("other")});
  next->Looping = true;
  controller.Init(next);
  EXPECT_TRUE(first.expired()) << "the old mesh goes";
  EXPECT_FALSE(controller.ForceIgnoreLoop);
  EXPECT_EQ(controller.FindNodeIDByName("other"), 0);
  EXPECT_EQ(controller.FindNodeIDByName("one"), -1);
}

// --- the mesh

TEST(AnimView, DrawsByDepthAndJoinsNeighboursOfOneMaterial) {
  const auto data =
      animation({part("high", {0}, {0, 0}, 3), part("low", {0}, {0, 0}, -1), part("middle", {1}, {0, 0}, 1),
                 part("second", {0}, {0, 0}, 0), part("nothing", {2}, {0, 0}, 2), part("point")},
                {picture(red), picture(blue), nullptr});
  AnimController2D controller;
  controller.Init(data);
  std::vector<std::shared_ptr<Texture>> textures;
  std::vector<std::size_t> triangles;
  for (const MaterialProperties& material : controller.Materials()) textures.push_back(material.texture);
  for (const auto& submesh : controller.Mesh()->submeshes) triangles.push_back(submesh.size() / 3);
  const auto &a = data->Images[0]->texture, &b = data->Images[1]->texture;
  EXPECT_EQ(textures, (std::vector{a, b, a}));
  EXPECT_EQ(triangles, (std::vector<std::size_t>{4, 2, 2}));
  EXPECT_EQ(controller.Mesh()->vertices.size(), 20u) << "one without a picture keeps its place";
}

TEST(AnimView, PlacesAPicture) {
  Node node = part("arm", {0}, {100, 50});
  node.OffsetPos = {25, 25, 0};
  setChannel(node, Node::RotationZ, glm::radians(90.0f));
  setChannel(node, Node::ScaleX, 2);
  setChannel(node, Node::Opacity, 50);
  setChannel(node, Node::ColorR, 1.01f);
  AnimController2D controller;
  controller.Init(animation({node, part("controlpoint_baseline", {}, {50, 50})}, {picture(red)}));
  const auto corner = [&](int i) { return controller.Mesh()->vertices[i].position; };
  const auto near = [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-4f; };
  // Twice as wide, turned upright, and moved by its offset after that.
  EXPECT_TRUE(near(corner(0), {2, 0.5f, 0})) << corner(0).x << " " << corner(0).y;
  EXPECT_TRUE(near(corner(3), {1, 2.5f, 0})) << corner(3).x << " " << corner(3).y;
  EXPECT_EQ(controller.Mesh()->vertices[0].color, (Color32{1, 255, 255, 127}));

  controller.bakedBaseline = true;
  controller.OnFrame(0.1f);
  EXPECT_TRUE(near(corner(0), {1, -0.5f, 0}));
  EXPECT_TRUE(near(controller.GetNodePosition(1), {0, 0, 0}));
}

TEST(AnimView, ShowsTheImageThatIsMeant) {
  Node node = part("mouth", {2, 0, 1});
  AnimController2D controller;
  for (const auto& [value, image] : {std::pair{0.0f, 2}, {1.4f, 0}, {1.5f, 1}, {-3.0f, 2}, {99.0f, 1}}) {
    setChannel(node, Node::ImageIndex, value);
    controller.Init(animation({node}, {picture(red), picture(red), picture(red)}));
    EXPECT_EQ(controller.getSpriteForNode(0), image) << value;
  }
}

TEST(AnimView, AFlipEndsWithoutATrace) {
  Node node = part("face", {0});
  node.BezierFramesTypes[Node::HFlip] = {
      {0, 0, KeyType::Step}, {0.5f, 1, KeyType::Step}, {1, 0, KeyType::Step}, {2, 0}};
  const auto sprite = picture(red);
  sprite->pivot = {10, 0};
  AnimController2D controller;
  controller.Init(animation({node}, {sprite}));
  const auto corner = [&] { return controller.Mesh()->vertices[0]; };
  const Vertex before = corner();
  controller.OnFrame(0.7f);
  EXPECT_EQ(corner().uv.x, 1);
  EXPECT_NEAR(corner().position.x - before.position.x, 0.4f, 1e-4) << "mirrored about its pivot";
  controller.OnFrame(0.7f);
  EXPECT_EQ(corner().uv.x, 0);
  EXPECT_EQ(corner().position.x, before.position.x);
}

}  // namespace
}  // namespace quav
