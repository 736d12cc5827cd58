#include "engine/graphics/renderers/render_queue.h"

#include <algorithm>
#include <array>
#include <utility>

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
         equal(a.clip, b.clip) && equal(a.secondaryTextures, b.secondaryTextures);
}

}  // namespace

void RenderQueue::begin(const Camera& camera) {
  camera_ = &camera;
  toPicture_ = camera.projectionMatrix() * camera.viewMatrix();
  const Mat4& place = camera.object().transform().toWorld();
  eye_ = Vec3(place[3]);
  view_ = -glm::normalize(Vec3(place[2]));
  alongView_ = camera.orthographic || camera.transparencySort == Camera::TransparencySort::alongView;
  isFlat_ = camera.only.get();
  vertexCount_ = lastVertices_ = indexCount_ = 0;
  ownIndices_.clear();
  pieces_.clear();
  keys_.swap(sorted_);  // the last frame's order, which often serves again
  keys_.clear();
  covers_.clear();
}

bool RenderQueue::isInView(const std::array<Vec3, 4>& corners) const {
  // They are not when all lie beyond the same side.
  int beyond = ~0;
  for (const Vec3 corner : corners) {
    const Vec4 at = toPicture_ * Vec4(corner, 1);
    beyond &= (at.x < -at.w) | (at.x > at.w) << 1 | (at.y < -at.w) << 2 | (at.y > at.w) << 3;
  }
  return beyond == 0;
}

void RenderQueue::addCover(const std::array<Vec3, 4>& corners) {
  constexpr float leastSide = 0.1f;  // smaller ones cost more than they save
  Cover cover{{}, pieces_.size() - 1, 0};
  Vec2 least(1), most(-1);
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Vec4 at = toPicture_ * Vec4(corners[i], 1);
    if (at.w <= 0 || std::abs(at.z) > at.w) return;  // cut off, or in part
    cover.corners[i] = Vec2(at) / at.w;
    least = glm::min(least, cover.corners[i]);
    most = glm::max(most, cover.corners[i]);
  }
  const Vec2 seen = glm::min(most, Vec2(1)) - glm::max(least, Vec2(-1));
  if (std::min(seen.x, seen.y) >= leastSide) covers_.push_back(cover);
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
  addPiece(look, order, distanceTo(order.place), ownIndices_.size(), indices.size());
  indexCount_ += indices.size();
  ownIndices_.insert(ownIndices_.end(), indices.begin(), indices.end());
}

// Digit by digit from the lowest, which keeps equals in order and costs the same for any number of layers.
// Digits in which all agree are skipped.
void RenderQueue::sort() {
  if (sorted_.size() == keys_.size()) {
    for (Key& key : sorted_) key.key = keys_[key.piece].key;
    const auto isInOrder = [](const Key& a, const Key& b) {
      return a.key < b.key || (a.key == b.key && a.piece < b.piece);
    };
    if (std::ranges::is_sorted(sorted_, isInOrder)) return keys_.swap(sorted_);
  }
  std::uint64_t differing = 0;
  for (const Key& key : keys_) differing |= key.key ^ keys_.front().key;

  constexpr int bits = 11;
  std::array<std::uint32_t, 1 << bits> places;
  sorted_.resize(keys_.size());
  for (int shift = 0; shift < 64; shift += bits) {
    const auto digitOf = [shift](std::uint64_t key) { return key >> shift & ((1 << bits) - 1); };
    if (digitOf(differing) == 0) continue;
    places.fill(0);
    for (const Key& key : keys_) ++places[digitOf(key.key)];
    std::uint32_t next = 0;
    for (std::uint32_t& place : places) next += std::exchange(place, next);
    for (const Key& key : keys_) sorted_[places[digitOf(key.key)]++] = key;
    keys_.swap(sorted_);
  }
}

void RenderQueue::finish() {
  sort();
  if (indexCount_ > indices_.size()) indices_.resize(indexCount_);
  batches_.clear();
  std::uint32_t* next = indices_.data();
  for (const Key& key : keys_) {
    const Piece& piece = pieces_[key.piece];
    const auto start = static_cast<std::size_t>(next - indices_.data());
    const auto covers = std::ranges::equal_range(covers_, key.piece, {}, &Cover::piece);
    // What covers begins a batch, and thus hides its neighbours in the one before.
    if (batches_.empty() || !covers.empty() || !canShareCall(batches_.back().look, piece.look))
      batches_.push_back({piece.look, start, 0});
    for (Cover& cover : covers) cover.batch = batches_.size() - 1;
    if (piece.ownIndexCount == 0) {
      const std::uint32_t end = piece.firstVertex + piece.vertexCount;
      for (std::uint32_t corner = piece.firstVertex; corner < end; corner += 4) {
        for (const std::uint32_t i : {0, 1, 2, 0, 2, 3}) *next++ = corner + i;
      }
    }
    for (std::uint32_t i = 0; i < piece.ownIndexCount; ++i) {
      *next++ = piece.firstVertex + ownIndices_[piece.firstOwnIndex + i];
    }
    batches_.back().indexCount += static_cast<std::size_t>(next - indices_.data()) - start;
  }
  std::ranges::stable_sort(covers_, {}, &Cover::batch);
}

}  // namespace quav
