#pragma once

#include "engine/scene/template.h"
#include "ui/core/menu_script.h"

namespace quav {

// Makes a menu as large as the interface, so that its parts can be anchored to the edges of the screen.
class FillsScreen final : public Component {
 public:
  static void describe(TypeBuilder<FillsScreen>& type) { type.base<Component>(); }
  void OnCreated() override { object().require<MenuScript>().AnchorToEdges(); }
};

}  // namespace quav
