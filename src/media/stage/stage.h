#pragma once

#include <memory>

#include "engine/assets/plain_assets.h"
#include "engine/scene/component.h"

namespace quav {

// Starts the song with all singers below it, and tells each when the player touches it.
class Stage : public Component {
 public:
  static void describe(TypeBuilder<Stage>& type);

  void OnStarted() override;
  void OnFrame() override;

 private:
  std::shared_ptr<BytesAsset> song_;
};

}  // namespace quav
