#pragma once

namespace quav {

class Engine;

// Plays sounds on a sample clock.
class Audio {
 public:
  explicit Audio(Engine& engine) : engine_(engine) {}

  void step(double /*delta*/) {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
