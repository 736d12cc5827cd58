#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/graphics/shaders/shader.h"
#include "media/anim2d/anim_data_2d.h"

namespace quav {

inline constexpr Color32 red{255, 0, 0, 255}, blue{0, 0, 255, 255};

using KeyType = AnimData2DBezierKeyFrame::KeyType;
using Node = AnimData2DNode;

inline std::shared_ptr<Sprite> picture(Color32 color, IVec2 size = {50, 50}) {
  const std::vector<Color32> pixels(static_cast<std::size_t>(size.x) * size.y, color);
  auto sprite = std::make_shared<Sprite>(std::make_shared<Texture>(Picture{size, pixels}));
  sprite->pivot = Vec2(0);
  return sprite;
}

inline void setChannel(Node& node, Node::Channel channel, float value) {
  node.BezierFramesTypes[channel] = {{.value = value}};
}

// A part at its place, one unit of the scene for each 50 pixels of its picture.
inline Node part(std::string name, std::vector<int> images = {}, Vec2 place = Vec2(0), float depth = 0) {
  Node node;
  node.Name = std::move(name);
  node.ImageIndexLocal2Global = std::move(images);
  if (!node.ImageIndexLocal2Global.empty()) {
    node.NodeType = Node::Type::Sprite;
    node.ImageScale = 2;
    node.RenderTypeShader = Shader::named("Anim2D/Normal");
  }
  for (const auto channel : {Node::ScaleX, Node::ScaleY, Node::ColorR, Node::ColorG, Node::ColorB}) {
    setChannel(node, channel, 1);
  }
  setChannel(node, Node::Opacity, 100);
  setChannel(node, Node::PosX, place.x);
  setChannel(node, Node::PosY, place.y);
  setChannel(node, Node::PosZ, depth);
  return node;
}

inline std::shared_ptr<AnimData2D> animation(std::vector<Node> nodes,
                                             std::vector<std::shared_ptr<Sprite>> images = {}) {
  auto data = std::make_shared<AnimData2D>();
  data->Nodes = std::move(nodes);
  data->Images = std::move(images);
  data->EndTime = 2;
  return data;
}

}  // namespace quav
