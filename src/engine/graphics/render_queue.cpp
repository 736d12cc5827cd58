#include "engine/graphics/render_queue.h"

#include <algorithm>
#include <bit>

#include "engine/graphics/camera.h"
#include "engine/scene/scene_object.h"

namespace quav {
namespace {

template <class T>
bool equal(const T* a, const T* b) {
  return a == b || (a && b && *a == *b);
}

bool canShareCall(const Look& a, const Look& b) {
  return a.material == b.material && a.texture == b.texture && equal(a.properties, b.properties) &&
         equal(a.clip, b.clip) &&
         (a.secondaryTextures.data() == b.secondaryTextures.data() ||
          std::ranges::equal(a.secondaryTextures, b.secondaryTextures));
}

// The same order as that of the numbers themselves.
std::uint32_t sortable(float number) {
  const auto bits = std::bit_cast<std::uint32_t>(number);
  return bits >> 31 ? ~bits : bits | 0x80000000u;
}

std::uint64_t keyOf(const Material& material, const DrawOrder& order, float distance) {
  const auto field = [](int value, int lowest, int highest) {
    return static_cast<std::uint64_t>(std::clamp(value, lowest, highest) - lowest);
  };
  return std::uint64_t{material.shader()->isTransparent()} << 63 |
         static_cast<std::uint64_t>(order.layer) << 60 | field(order.order, -32768, 32767) << 44 |
         field(material.renderQueue(), 0, 4095) << 32 | std::uint32_t{~sortable(distance)};
}

}  // namespace

void RenderQueue::begin(const Camera& camera) {
  camera_ = &camera;
  const Mat4& place = camera.object().transform().toWorld();
  eye_ = Vec3(place[3]);
  view_ = -glm::normalize(Vec3(place[2]));
  alongView_ = camera.orthographic || camera.transparencySort == Camera::TransparencySort::alongView;
  vertexCount_ = lastVertices_ = 0;
  ownIndices_.clear();
  pieces_.clear();
  keys_.clear();
}

std::span<Vertex> RenderQueue::addVertices(std::size_t count) {
  lastVertices_ = vertexCount_;
  vertexCount_ += count;
  if (vertexCount_ > vertices_.size()) vertices_.resize(std::max(vertexCount_, vertices_.size() * 2));
  return {vertices_.data() + lastVertices_, count};
}

void RenderQueue::addPiece(const Look& look, const DrawOrder& order, std::size_t firstIndex,
                           std::size_t indexCount) {
  const Vec3 away = order.place - eye_;
  const float distance = alongView_ ? glm::dot(away, view_) : glm::dot(away, away);
  const Material& material = look.material ? *look.material : *plain_;
  keys_.push_back({keyOf(material, order, distance), static_cast<std::uint32_t>(pieces_.size())});
  Piece& piece =
      pieces_.emplace_back(look, static_cast<std::uint32_t>(lastVertices_),
                           static_cast<std::uint32_t>(vertexCount_ - lastVertices_),
                           static_cast<std::uint32_t>(firstIndex), static_cast<std::uint32_t>(indexCount));
  piece.look.material = &material;
}

std::span<Vertex> RenderQueue::addQuads(std::size_t count, const Look& look, const DrawOrder& order) {
  const auto vertices = addVertices(count * 4);
  if (count > 0) addPiece(look, order, 0, 0);
  return vertices;
}

std::span<Vertex> RenderQueue::addTriangles(std::size_t vertexCount, std::span<const std::uint32_t> indices,
                                            const Look& look, const DrawOrder& order) {
  const auto vertices = addVertices(vertexCount);
  addTriangles(indices, look, order);
  return vertices;
}

void RenderQueue::addTriangles(std::span<const std::uint32_t> indices, const Look& look,
                               const DrawOrder& order) {
  if (indices.empty()) return;
  if (std::ranges::max(indices) >= vertexCount_ - lastVertices_)
    throw RangeError("a triangle names no vertex");
  addPiece(look, order, ownIndices_.size(), indices.size());
  ownIndices_.insert(ownIndices_.end(), indices.begin(), indices.end());
}

// Byte by byte from the lowest, which keeps equals in order and costs the same for any number of layers.
// Bytes in which all agree, most of them as a rule, are skipped.
void RenderQueue::sort() {
  if (std::ranges::is_sorted(keys_, {}, &Key::key)) return;
  sorted_.resize(keys_.size());
  for (int shift = 0; shift < 64; shift += 8) {
    const auto byteOf = [&](const Key& key) { return key.key >> shift & 255; };
    std::array<std::uint32_t, 256> places{};
    for (const Key& key : keys_) ++places[byteOf(key)];
    if (places[byteOf(keys_.front())] == keys_.size()) continue;
    std::uint32_t next = 0;
    for (std::uint32_t& place : places) next += std::exchange(place, next);
    for (const Key& key : keys_) sorted_[places[byteOf(key)]++] = key;
    keys_.swap(sorted_);
  }
}

void RenderQueue::finish() {
  sort();
  indices_.clear();
  batches_.clear();
  for (const Key& key : keys_) {
    const Piece& piece = pieces_[key.piece];
    if (batches_.empty() || !canShareCall(batches_.back().look, piece.look)) {
      batches_.push_back({piece.look, indices_.size(), 0});
    }
    const std::size_t start = indices_.size();
    if (piece.indexCount == 0) {
      indices_.resize(start + piece.vertexCount / 4 * 6);
      std::uint32_t* index = indices_.data() + start;
      for (std::uint32_t v = piece.firstVertex; v < piece.firstVertex + piece.vertexCount; v += 4) {
        for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) *index++ = v + corner;
      }
    } else {
      for (std::uint32_t i = 0; i < piece.indexCount; ++i) {
        indices_.push_back(piece.firstVertex + ownIndices_[piece.firstIndex + i]);
      }
    }
    batches_.back().indexCount += indices_.size() - start;
  }
}

}  // namespace quav
