#pragma once

#include "engine/scene/template.h"

namespace quav {

// Makes a menu as large as what no notch hides, so that its parts can be anchored to the edges of the screen.
class FillsScreen final : public Component {
 public:
  static void describe(TypeBuilder<FillsScreen>& type) { type.base<Component>(); }
  void OnCreated() override { fill(); }
  void OnLateFrame() override { fill(); }  // a phone that is turned round has its notch on the other side

 private:
  void fill();
};

}  // namespace quav
