#include "media/anim2d/anim_source.h"
#include "anim_maker.h"
#include "engine/assets/json_text.h"
#include "engine/assets/plain_assets.h"
#include "media/anim2d/anim_controller_2d.h"

namespace quav {
namespace {

// Has one rig and any picture.
struct Content : ContentContext {
  explicit Content(std::string_view rig) : rig(std::make_shared<DataAsset>(parseJson(bytes(rig)))) {}
  static std::span<const std::byte> bytes(std::string_view text) { return std::as_bytes(std::span(text)); }

  std::shared_ptr<Asset> asset(const std::string& path, const Type& kind) override {
    if (kind.name() == "DataAsset") return rig;
    if (kind.name() == "Shader") return Shader::builtIn(path);
    auto sprite = picture({255, 255, 255, 255}, {20, 20});
    sprite->rect = {0, 0, 100, 100};  // all of the drawing but this corner is clear
    sprite->offset = path.ends_with("other") ? Vec2(40, 0) : Vec2(0);
    sprite->pixelsPerUnit = 100;
    sprite->packed = true;
    return sprite;
  }
  std::shared_ptr<DataAsset> rig;
};

constexpr std::string_view rig = R"({
  "drawing": "hero", "size": [100, 100], "unit": 100,
  "parts": [
    { "name": "hand", "on": "arm", "at": [10, 90], "images": ["hand", "other"] },
    { "name": "arm", "at": [50, 90] },
    { "name": "controlpoint_baseline", "at": [50, 100] }
  ],
  "moves": { "arm": { "turn": { "wave": 10 } } }
})";

std::shared_ptr<AnimData2D> read(std::string_view text, std::string_view body = rig) {
  Content content(body);
  return readAnimation(parseJson(Content::bytes(text)), content);
}

TEST(AnimSource, APartFollowsWhatItHangsOn) {
  const auto data = read(R"({ "rig": "rig", "beats": 2, "moves": {
    "arm": { "turn": [[0, 0], [1, 90], [2, 0]] },
    "hand": { "image": [[0, 0], [1.5, 1]], "tall": 2 }
  } })");
  EXPECT_EQ(data->EndTime, 2);
  EXPECT_EQ(data->Properties["BPM"], "60");
  AnimController2D controller;
  controller.Init(data);
  const int hand = controller.FindNodeIDByName("hand");
  const auto place = [&](float beat) {
    controller.setCurrentTime(beat);
    return controller.GetNodePosition(hand);
  };
  // The middle of its picture is its joint: 40 units to the left of the arm's, 10 above the ground.
  EXPECT_NEAR(place(0).x, -0.4f, 1e-4);
  EXPECT_NEAR(place(0).y, 0.1f, 1e-4);
  EXPECT_NEAR(place(1).x, 0, 1e-4);
  EXPECT_NEAR(place(1).y, -0.3f, 1e-4);
  EXPECT_NEAR(controller.GetNodeScale(hand).y, 2, 1e-4);
  EXPECT_EQ(controller.getSpriteForNode(hand), 0);
  place(1.6f);
  EXPECT_EQ(controller.getSpriteForNode(hand), 1);
}

TEST(AnimSource, AnotherPictureStandsWhereItWasDrawn) {
  const auto data =
      read(R"({ "rig": "rig", "moves": { "arm": { "turn": 0 }, "hand": { "image": [[0, 0], [1, 1]] } } })");
  AnimController2D controller;
  controller.Init(data);
  const float first = controller.Mesh()->vertices[0].position.x;
  controller.OnFrame(2);
  EXPECT_NEAR(controller.Mesh()->vertices[0].position.x - first, 0.4f, 1e-4);
}

TEST(AnimSource, APartMayShine) {
  const auto data = read(R"({ "rig": "rig" })", R"({ "parts": [
    { "name": "lamp", "images": ["lamp"], "shader": "Sprites/Glow" },
    { "name": "controlpoint_baseline" }, { "name": "pole", "images": ["pole"] }
  ] })");
  EXPECT_EQ(data->Nodes[0].RenderTypeShader, Shader::named("Sprites/Glow"));
  EXPECT_EQ(data->Nodes[2].RenderTypeShader, Shader::named("Anim2D/Normal"));
}

TEST(AnimSource, WhatIsNoAnimationIsRefused) {
  for (const std::string_view text : {
           R"({})",
           R"({ "rig": "rig", "beats": 0 })",
           R"({ "rig": "rig", "beats": 1e9 })",
           R"({ "rig": "rig", "moves": { "tail": {} } })",
           R"({ "rig": "rig", "moves": { "arm": { "sing": 1 } } })",
           R"({ "rig": "rig", "moves": { "arm": { "turn": [[1, 0], [1, 5]] } } })",
           R"({ "rig": "rig", "moves": { "arm": { "turn": { "wave": 1, "beats": 0 } } } })",
           R"({ "rig": "rig", "moves": { "arm": { "turn": [[1]] } } })",
       }) {
    EXPECT_THROW(read(text), Error) << text;
  }
  const std::string_view circle = R"({ "parts": [{ "name": "controlpoint_baseline" },
    { "name": "a", "on": "b" }, { "name": "b", "on": "a" }] })";
  for (const std::string_view body : {circle, std::string_view("{}"), std::string_view(R"({ "unit": 0 })")}) {
    EXPECT_THROW(read(R"({ "rig": "rig" })", body), Error) << body;
  }
}

}  // namespace
}  // namespace quav
