#pragma once

namespace quav {

class Engine;

// Finds what a ray meets.
class Physics {
 public:
  explicit Physics(Engine& engine) : engine_(engine) {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
