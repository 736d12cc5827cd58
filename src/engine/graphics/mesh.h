#pragma once

#include <cstdint>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/graphics/vertex.h"

namespace quav {

// Triangles that code or content makes, and may change at any time.
class Mesh : public Asset {
 public:
  std::vector<Vertex> vertices;
  std::vector<std::vector<std::uint32_t>> submeshes;  // three vertices a triangle; one material each

  Bounds bounds() const;  // around all vertices

 protected:
  void releaseContent() override;
};

}  // namespace quav
