#pragma once

namespace quav {

class Engine;

// What the player does with fingers, mouse and keys.
class Input {
 public:
  explicit Input(Engine& engine) : engine_(engine) {}

  void sample() {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
