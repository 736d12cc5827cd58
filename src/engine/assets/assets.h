#pragma once

namespace quav {

class Engine;

// Loads what the content holds.
class Assets {
 public:
  explicit Assets(Engine& engine) : engine_(engine) {}

  void step() {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
