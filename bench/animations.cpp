// 200 monsters of 30 parts, each with a controller of its own: working out every part and the mesh, beside a
// plain loop that does the same matrix products on flat arrays.
#include "compare.h"
#include "engine/engine.h"
#include "engine/graphics/shaders/shader.h"
#include "media/anim2d/anim_controller_2d.h"
#include "plain_parts.h"

using namespace quav;

int main() {
  constexpr int monsterCount = 200, partCount = 30, keyCount = 64;
  using Node = AnimData2DNode;
  Engine engine;
  auto data = std::make_shared<AnimData2D>();
  data->Looping = true;
  data->EndTime = 8;
  data->Images = {
      std::make_shared<Sprite>(std::make_shared<Texture>(Picture{{64, 64}, std::vector<Color32>(64 * 64)}))};
  for (int i = 0; i < partCount; ++i) {
    Node& node = data->Nodes.emplace_back();
    node.NodeType = Node::Type::Sprite;
    node.RenderTypeShader = Shader::named("Anim2D/Normal");
    node.ImageIndexLocal2Global = {0};
    for (auto& channel : node.BezierFramesTypes) channel = {{.value = 1}};
    for (const auto channel : {Node::PosX, Node::PosY, Node::ScaleX, Node::ScaleY, Node::RotationZ}) {
      node.BezierFramesTypes[channel].clear();
      for (int key = 0; key < keyCount; ++key) {
        node.BezierFramesTypes[channel].push_back({key * 8.0f / (keyCount - 1), std::sin(key * 0.1f + i)});
      }
    }
  }
  std::vector<std::unique_ptr<AnimController2D>> controllers;
  for (int i = 0; i < monsterCount; ++i) {
    controllers.push_back(std::make_unique<AnimController2D>());
    controllers.back()->Init(data);
  }

  PlainParts plain(monsterCount * partCount);
  const auto animate = [&] {
    for (const auto& controller : controllers) controller->OnFrame(1 / 30.0f);
  };
  compare("animations against matrices on flat arrays", 501, animate, [&] { plain.move(); });
  if (!controllers.back()->isDirty() || !plain.hasMoved()) return 1;  // both have really worked
}
