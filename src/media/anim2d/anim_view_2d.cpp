#include "media/anim2d/anim_view_2d.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "media/anim2d/anim_2d_constants.h"
#include "media/anim2d/anim_controller_2d.h"

namespace quav {

bool MaterialProperties::operator==(const MaterialProperties& other) const {
  const Color away = color - other.color;
  return shader == other.shader && texture == other.texture && alpha == other.alpha &&
         renderQueue == other.renderQueue &&
         away.r * away.r + away.g * away.g + away.b * away.b + away.a * away.a < 1e-10f;
}

void AnimView2D::Init(const AnimController2D& controller) {
  const auto& images = controller.AnimData()->InitCache();
  const auto& nodes = controller.AnimData()->Nodes;
  std::vector<Quad> quads;
  for (int id = 0; id < static_cast<int>(nodes.size()); ++id) {
    const AnimData2DNode& node = nodes[id];
    if (node.NodeType != AnimData2DNode::Type::Sprite) continue;
    const float depth = controller.values(id)[AnimData2DNode::PosZ] - node.OffsetPos.z;
    Quad& quad = quads.emplace_back(id, truncateTo<int>(depth * 1000.0f));
    const auto image = static_cast<std::size_t>(controller.getSpriteForNode(id));
    if (image < images.size()) {
      quad.material = {node.RenderTypeShader, images[image].texture, images[image].alpha, Color(), 0};
    }
  }
  std::ranges::stable_sort(quads, {}, &Quad::depth);
  SetupMesh(quads);
  PrepareForRender(controller);
}

void AnimView2D::SetupMesh(const std::vector<Quad>& quads) {
  // Whoever shows the old mesh keeps it until told of the new one.
  mesh_ = std::make_shared<quav::Mesh>();
  mesh_->vertices.resize(quads.size() * 4);
  nodes_.clear();
  materials_.clear();
  for (std::uint32_t i = 0; i < quads.size(); ++i) {
    nodes_.push_back(quads[i].nodeIdx);
    if (!quads[i].material.texture) continue;
    if (materials_.empty() || !(materials_.back() == quads[i].material)) {
      materials_.push_back(quads[i].material);
      mesh_->submeshes.emplace_back();
    }
    const std::uint32_t first = 4 * i;
    auto& triangles = mesh_->submeshes.back();
    triangles.insert(triangles.end(), {first, first + 2, first + 1, first + 1, first + 2, first + 3});
  }
}

void AnimView2D::PrepareForRender(const AnimController2D& controller) {
  using Node = AnimData2DNode;
  const AnimData2D& data = *controller.AnimData();
  const auto& images = controller.AnimData()->InitCache();
  const Vec2 ground = controller.bakedBaseline ? controller.Baseline() : Vec2(0);
  const auto isSet = [](float value) { return std::abs(value + 0.5f) >= 1; };
  // Only the lowest bits stay: 1.01 is nearly nothing.
  const auto byte = [](float value) { return static_cast<std::uint8_t>(truncateTo<int>(value)); };

  Vertex* vertex = mesh_->vertices.data();
  for (const int id : nodes_) {
    const Node& node = data.Nodes[id];
    const auto value = controller.values(id);
    static const AnimData2D::CachedImage missing;
    const auto index = static_cast<std::size_t>(controller.getSpriteForNode(id));
    const AnimData2D::CachedImage& image = index < images.size() ? images[index] : missing;

    const float pixel = node.ImageScale * GLOBAL_TARGET_SCALE;
    Vec2 offset = image.packOffset * pixel;
    Rect uv = image.uv;
    if (isSet(value[Node::HFlip])) {
      offset.x = -offset.x;
      uv = {uv.right(), uv.y, -uv.width, uv.height};
    }
    if (isSet(value[Node::VFlip])) {
      offset.y = -offset.y;
      uv = {uv.x, uv.top(), uv.width, -uv.height};
    }

    // Turned about z, then x, then y; only what is left of that on the flat is seen.
    float sin, cos;
    sincosf(value[Node::RotationZ], &sin, &cos);
    Vec2 right(cos, sin), up(-sin, cos);
    if (value[Node::RotationX] != 0 || value[Node::RotationY] != 0) {
      const float cosX = std::cos(value[Node::RotationX]), cosY = std::cos(value[Node::RotationY]);
      const float lean = std::sin(value[Node::RotationX]) * std::sin(value[Node::RotationY]);
      right = {cosY * right.x + lean * right.y, cosX * right.y};
      up = {cosY * up.x + lean * up.y, cosX * up.y};
    }
    right *= GLOBAL_RENDER_SCALE;
    up *= GLOBAL_RENDER_SCALE;

    const Vec2 shift = Vec2(node.OffsetPos) - offset;
    const Vec2 middle = Vec2(value[Node::PosX], value[Node::PosY]) * GLOBAL_RENDER_SCALE - ground +
                        right * shift.x + up * shift.y;
    const Vec2 half = image.size * (pixel * 0.5f) * Vec2(value[Node::ScaleX], value[Node::ScaleY]);
    const Vec2 across = right * half.x, along = up * half.y;

    const Color32 color{byte(value[Node::ColorR] * 255), byte(value[Node::ColorG] * 255),
                        byte(value[Node::ColorB] * 255), byte(value[Node::Opacity] / 100 * 255)};
    *vertex++ = {Vec3(middle - across - along, 0), {uv.x, uv.y}, color};
    *vertex++ = {Vec3(middle + across - along, 0), {uv.right(), uv.y}, color};
    *vertex++ = {Vec3(middle - across + along, 0), {uv.x, uv.top()}, color};
    *vertex++ = {Vec3(middle + across + along, 0), {uv.right(), uv.top()}, color};
  }
}

}  // namespace quav
