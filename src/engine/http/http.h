#pragma once

namespace quav {

class Engine;

// Sends web requests.
class Http {
 public:
  explicit Http(Engine& engine) : engine_(engine) {}

  void step() {}

 private:
  [[maybe_unused]] Engine& engine_;
};

}  // namespace quav
