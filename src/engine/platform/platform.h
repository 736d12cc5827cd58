#pragma once

namespace quav {

class Engine;

// What the device and its services offer.
class Platform {
 public:
  explicit Platform(Engine& engine) : engine_(engine) {}

  void step() {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
