#pragma once

namespace quav {

class Engine;

// Small state machines in data.
class Animators {
 public:
  explicit Animators(Engine& engine) : engine_(engine) {}

  void step(double /*delta*/) {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
