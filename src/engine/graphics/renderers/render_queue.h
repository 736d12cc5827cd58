#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/graphics/layers.h"
#include "engine/graphics/shaders/material.h"
#include "engine/graphics/sprite.h"
#include "engine/graphics/vertex.h"

namespace quav {

class Camera;

// Nothing is drawn outside of an upright rectangle on some panel, which may itself stand anywhere in the
// world.
struct Clip {
  Mat4 toPanel{1};  // from the world into the space in which `area` is measured
  Rect area;
  Vec2 softness{0};             // the width of the border over which things fade out
  const Clip* outer = nullptr;  // what cuts this panel off in turn; four levels at most

  friend bool operator==(const Clip&, const Clip&) = default;
};

// How something is drawn. Neighbours with an equal look share one draw call. All that it points to must stay
// until the frame is drawn.
struct Look {
  const Material* material = nullptr;         // the plain sprite material when none
  const Texture* texture = nullptr;           // in place of the material's "_MainTex"
  const PropertyBlock* properties = nullptr;  // wins over all others
  const Clip* clip = nullptr;
  const std::vector<NamedTexture>* secondaryTextures = nullptr;  // of the sprite
};

// When something is drawn: by sorting layer, then order, then render queue, then the farthest first. Equals
// stay in the order in which they were added.
struct DrawOrder {
  SortingLayer layer = SortingLayer::standard;
  int order = 0;  // from -32768 to 32767
  Vec3 place{0};  // in the world, for the distance
};

// All that one camera draws in one frame. Whoever wants to be seen adds its triangles in `OnDraw`, in the
// world's space.
class RenderQueue {
 public:
  const Camera& camera() const { return *camera_; }
  // Whether it shows a user interface that is as flat as the screen: panels decide the order there.
  bool isFlat() const { return isFlat_; }
  // Whether something between these corners may be in the picture.
  bool isInView(const std::array<Vec3, 4>& corners) const;

  // Adds quads and gives their vertices to be filled, four each, going round from any
  // corner. The span is good until the next call.
  std::span<Vertex> addQuads(std::size_t count, const Look& look, const DrawOrder& order);
  // The same for triangles of any form. Throws when an index is outside of the vertices.
  std::span<Vertex> addTriangles(std::size_t vertexCount, std::span<const std::uint32_t> indices,
                                 const Look& look, const DrawOrder& order);
  // More triangles of the vertices that were added last.
  void addTriangles(std::span<const std::uint32_t> indices, const Look& look, const DrawOrder& order);

  // What was added last hides all that lies behind it between these corners, so that this need not be drawn.
  void addCover(const std::array<Vec3, 4>& corners);

  // --- for whoever draws it
  struct Batch {
    Look look;
    std::size_t firstIndex, indexCount;
  };
  struct Cover {
    std::array<Vec2, 4> corners;  // in the picture, which goes from -1 to 1
    std::size_t piece, batch;     // only earlier batches are hidden
  };
  void begin(const Camera& camera);
  // Sorts all that was added, and joins neighbours.
  void finish();
  std::span<const Vertex> vertices() const { return {vertices_.data(), vertexCount_}; }
  std::span<const std::uint32_t> indices() const { return {indices_.data(), indexCount_}; }
  std::span<const Batch> batches() const { return batches_; }
  std::span<const Cover> covers() const { return covers_; }  // in the order of their batches

 private:
  struct Piece {
    Look look;
    std::uint32_t firstVertex, vertexCount;
    std::uint32_t firstOwnIndex, ownIndexCount;  // in `ownIndices_`; quads have none
  };
  struct Key {
    std::uint64_t key;
    std::uint32_t piece;
  };

  std::span<Vertex> addVertices(std::size_t count);
  void addPiece(const Look& look, const DrawOrder& order, float distance, std::size_t firstIndex,
                std::size_t indexCount);
  float distanceTo(Vec3 place) const;
  static std::uint64_t keyOf(const Material& material, const DrawOrder& order, float distance);
  void sort();

  const Camera* camera_ = nullptr;
  const Material* plain_ = Material::plain().get();
  Mat4 toPicture_{1};
  Vec3 eye_{0}, view_{0, 0, -1};  // the distance is measured from the eye, or along the view
  bool alongView_ = false, isFlat_ = false;
  // These never shrink, so that their elements are not cleared for every frame.
  std::vector<Vertex> vertices_;
  std::vector<std::uint32_t> indices_;
  std::size_t vertexCount_ = 0, lastVertices_ = 0;  // those added last start there
  std::size_t indexCount_ = 0;
  std::vector<std::uint32_t> ownIndices_;
  std::vector<Piece> pieces_;
  std::vector<Key> keys_, sorted_;
  std::vector<Batch> batches_;
  std::vector<Cover> covers_;
};

// ------------------------------------------------------------------------------------------------------------
// Thousands of sprites call these in every frame, so the compiler must see through them.

[[gnu::always_inline]] inline std::span<Vertex> RenderQueue::addQuads(std::size_t count, const Look& look,
                                                                      const DrawOrder& order) {
  const float distance = distanceTo(order.place);  // first, while the place is still in registers
  const auto vertices = addVertices(count * 4);
  if (count > 0) addPiece(look, order, distance, 0, 0);
  indexCount_ += count * 6;
  return vertices;
}

inline std::span<Vertex> RenderQueue::addVertices(std::size_t count) {
  lastVertices_ = vertexCount_;
  vertexCount_ += count;
  if (vertexCount_ > vertices_.size()) vertices_.resize(std::max(vertexCount_, vertices_.size() * 2));
  return {vertices_.data() + lastVertices_, count};
}

inline float RenderQueue::distanceTo(Vec3 place) const {
  const Vec3 away = place - eye_;
  return alongView_ ? glm::dot(away, view_) : glm::dot(away, away);
}

[[gnu::always_inline]] inline void RenderQueue::addPiece(const Look& look, const DrawOrder& order,
                                                         float distance, std::size_t firstIndex,
                                                         std::size_t indexCount) {
  const Material* material = look.material ? look.material : plain_;
  keys_.emplace_back(keyOf(*material, order, distance), static_cast<std::uint32_t>(pieces_.size()));
  pieces_.emplace_back(look, static_cast<std::uint32_t>(lastVertices_),
                       static_cast<std::uint32_t>(vertexCount_ - lastVertices_),
                       static_cast<std::uint32_t>(firstIndex), static_cast<std::uint32_t>(indexCount));
  pieces_.back().look.material = material;
}

inline std::uint64_t RenderQueue::keyOf(const Material& material, const DrawOrder& order, float distance) {
  const auto field = [](int value, int lowest, int highest) {
    return static_cast<std::uint64_t>(std::clamp(value, lowest, highest) - lowest);
  };
  // As whole numbers these bits have the order of the distances.
  const auto bits = std::bit_cast<std::uint32_t>(distance);
  const std::uint32_t nearness = ~(bits >> 31 ? ~bits : bits | 0x80000000u);
  return std::uint64_t{material.shader()->isTransparent()} << 63 |
         static_cast<std::uint64_t>(order.layer) << 60 | field(order.order, -32768, 32767) << 44 |
         field(material.renderQueue(), 0, 4095) << 32 | nearness;
}

}  // namespace quav
