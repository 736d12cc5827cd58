#pragma once

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Widget;

// On or off, changed by a click. Of a group exactly one stays on.
class Toggle final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<Toggle>& type);

  bool value() const { return value_; }
  void setValue(bool value);
  // Without telling anybody.
  void setValueSilently(bool value);

  // Toggles of one number, in the whole scene, switch each other off; 0 is no group.
  int group = 0;

  Event<bool> changed;

  void OnCreated() override;
  void OnClicked(const PointerEvent&) override;

 private:
  void change(bool value, bool tell);

  bool value_ = false;
  Ref<Widget> mark_;  // seen while it is on
};

}  // namespace quav
