#pragma once

#include <cstdint>

#include "engine/scene/component.h"

namespace quav {

// Resets the game when its object has been there for too long: a load that never ends, a server that hangs.
class HandleTimeout : public Component {
 public:
  static void describe(TypeBuilder<HandleTimeout>& type);

  void OnActivated() override;
  void OnFrame() override;

 private:
  double secondsUntilTimeout_ = 30;
  std::int64_t startTime_ = 0;
};

}  // namespace quav
