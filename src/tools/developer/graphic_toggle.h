#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace quav {

// A named part of the picture that is switched off and on as a whole, to see what it costs or hides. Only the
// drawing stops: the game goes on as if all were there.
struct Toggler {
  static void describe(TypeBuilder<Toggler>& type);
  void set(Engine& engine);  // brings the scene to what `isOn` says

  std::string name;
  bool isOn = true;
  std::vector<std::string> sceneObjects;  // by name
  std::vector<std::string> types;         // component classes; those derived from them count as well

  std::vector<Ref<Component>> switchedOff{};
};

// Those that the developer view offers. When it goes, everything is as before.
class GraphicToggle final : public Component {
 public:
  static void describe(TypeBuilder<GraphicToggle>& type);
  void OnStarted() override;
  void OnDestroyed() override;

  std::vector<Toggler> toggles;
};

}  // namespace quav
