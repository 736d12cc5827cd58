#pragma once

namespace quav {

class Engine;

// Values that move by themselves.
class Tweens {
 public:
  explicit Tweens(Engine& engine) : engine_(engine) {}

  void step(double /*delta*/) {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
