#include "tools/developer/graphic_toggle.h"

#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/renderers/renderer.h"
#include "engine/play/onlooker.h"
#include "engine/scene/component_types.h"
#include "engine/scene/scene.h"
#include "engine/ui/panel.h"

namespace quav {

void Toggler::describe(TypeBuilder<Toggler>& type) {
  type.fields<&Toggler::name, &Toggler::isOn, &Toggler::sceneObjects, &Toggler::types>();
}

void Toggler::set(Engine& engine) {
  for (const Ref<Component>& drawing : std::exchange(switchedOff, {})) {
    if (drawing) drawing->setEnabled(true);
  }
  if (isOn) return;
  // Only what is on now, so that nothing comes back that the game itself keeps hidden.
  const auto switchOff = [this](const SceneObject& object) {
    for (Component* part : object.allInChildren<Component>()) {
      const bool draws = dynamic_cast<Renderer*>(part) || dynamic_cast<Panel*>(part) ||
                         (&part->object() == &object && dynamic_cast<Widget*>(part));
      if (!draws || !part->enabled()) continue;
      part->setEnabled(false);
      switchedOff.emplace_back(part);
    }
  };
  for (const std::string& object : sceneObjects) {
    for (SceneObject* found : Onlooker(engine).find(object)) switchOff(*found);
  }
  for (const std::string& type : types) {
    const ComponentClass* wanted = engine.assets().componentTypes().find(type);
    if (!wanted) continue;
    for (Component* component : engine.scene().all<Component>()) {
      if (component->type().isA(wanted->type)) switchOff(component->object());
    }
  }
}

void GraphicToggle::describe(TypeBuilder<GraphicToggle>& type) {
  type.base<Component>();
  type.fields<&GraphicToggle::toggles>();
}

void GraphicToggle::OnStarted() {
  for (Toggler& toggle : toggles) toggle.set(engine());
}

void GraphicToggle::OnDestroyed() {
  for (Toggler& toggle : toggles) {
    toggle.isOn = true;
    toggle.set(engine());
  }
}

}  // namespace quav
