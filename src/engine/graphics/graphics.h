#pragma once

namespace quav {

class Engine;

// Draws the scene.
class Graphics {
 public:
  explicit Graphics(Engine& engine) : engine_(engine) {}

  void draw() {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
