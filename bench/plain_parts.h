#pragma once

#include <glm/gtc/matrix_transform.hpp>
#include <vector>

#include "engine/graphics/vertex.h"
#include "media/anim2d/anim_2d_constants.h"

namespace quav {

// So many parts of animated figures in flat arrays, which a plain loop turns and puts into a mesh.
class PlainParts {
 public:
  explicit PlainParts(std::size_t count) : parts_(count), vertices_(count * 4) {}

  void move() {
    const Mat4 toScene = glm::scale(Mat4(1), Vec3(GLOBAL_RENDER_SCALE, GLOBAL_RENDER_SCALE, 1));
    Vertex* vertex = vertices_.data();
    for (Part& part : parts_) {
      part.turn += 0.01f;
      const Mat4 picture = glm::scale(glm::translate(Mat4(1), Vec3(part.offset, 0)), Vec3(part.scale, 1));
      const Mat4 node = glm::rotate(glm::translate(Mat4(1), Vec3(part.place, 0)), part.turn, Vec3(0, 0, 1));
      const Mat4 all = toScene * node * picture;
      for (const Vec2 corner : {Vec2(-32, -32), Vec2(32, -32), Vec2(-32, 32), Vec2(32, 32)}) {
        *vertex++ = {Vec3(all * Vec4(corner, 0, 1)), corner, {255, 255, 255, 255}};
      }
    }
  }
  bool hasMoved() const { return vertices_.back().position.x != 0; }

 private:
  struct Part {
    Vec2 place{1}, scale{1.1f}, offset{3};
    float turn = 0.3f;
  };
  std::vector<Part> parts_;
  std::vector<Vertex> vertices_;
};

}  // namespace quav
