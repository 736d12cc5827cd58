#include "engine/ui/toggle.h"

#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/widget.h"

namespace quav {

void Toggle::describe(TypeBuilder<Toggle>& type) {
  type.base<Component>();
  type.fields<&Toggle::value_, &Toggle::group, &Toggle::mark_, &Toggle::changed>();
}

void Toggle::setValue(bool value) { change(value, true); }
void Toggle::setValueSilently(bool value) { change(value, false); }

void Toggle::change(bool value, bool tell) {
  if (value == value_) return;
  value_ = value;
  if (mark_) mark_->setAlpha(value ? 1 : 0);
  if (value && group != 0) {
    for (Toggle* other : scene().all<Toggle>()) {
      if (other != this && other->group == group) other->change(false, tell);
    }
  }
  if (tell) changed(value);
}

void Toggle::OnCreated() {
  if (mark_) mark_->setAlpha(value_ ? 1 : 0);
}

void Toggle::OnClicked(const PointerEvent&) {
  // The one of a group that is on goes off only by another.
  if (group == 0 || !value_) setValue(!value_);
}

}  // namespace quav
