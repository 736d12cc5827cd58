#include "menus/travel/chromatic_button_entry_script.h"

#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/widget_collider.h"
#include "model/catalogue/entities/monster_static.h"

namespace quav {

void ChromaticButtonEntryScript::describe(TypeBuilder<ChromaticButtonEntryScript>& type) {
  using Entry = ChromaticButtonEntryScript;
  type.base<Component>();
  type.needs<&Entry::icon_, &Entry::selectedIcon_>();
  type.fields<&Entry::red_, &Entry::blue_, &Entry::green_, &Entry::purple_, &Entry::orange_,
              &Entry::yellow_>();
  type.operation("NotifyClick", &Entry::NotifyClick);
}

void ChromaticButtonEntryScript::Init(const MonsterStatic* monster, bool clickable) {
  object().require<WidgetCollider>().setEnabled(clickable);
  const std::array icons{red_, blue_, green_, purple_, orange_, yellow_};  // as the colours count from 1 on
  const auto index = monster ? static_cast<std::size_t>(monster->chromaticColor) - 1 : icons.size();
  if (index >= icons.size()) return;
  icon_->setSprite(icons[index]);
  colour = monster->chromaticColor;
}

void ChromaticButtonEntryScript::SetSelected(bool selected) { selectedIcon_->setActive(selected); }

}  // namespace quav
