#pragma once

#include "engine/scene/component.h"

namespace quav {

// Says once what decorations are good for, beside their category of the shop.
class HintWidget final : public Component {
 public:
  static void describe(TypeBuilder<HintWidget>& type);
  void SetHintSeen();
  void OnCreated() override;

 private:
  void SetVisible(bool visible);
};

}  // namespace quav
