#pragma once

namespace quav {

class Engine;

// Turns touches into the events of widgets.
class Pointer {
 public:
  explicit Pointer(Engine& engine) : engine_(engine) {}

  void dispatch() {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
