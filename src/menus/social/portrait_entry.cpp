#include "menus/social/portrait_entry.h"

#include "engine/scene/template.h"
#include "menus/social/player_portrait.h"
#include "model/catalogue/entities/portrait_static.h"

namespace quav {

void PortraitEntry::describe(TypeBuilder<PortraitEntry>& type) {
  type.base<Component>();
  type.needs<&PortraitEntry::playerPortrait_, &PortraitEntry::checkSprite_>();
  type.operation("Select", &PortraitEntry::Select);
}

void PortraitEntry::Init(const PortraitStatic& portrait) {
  portraitStatic = &portrait;
  object().setName(portrait.name());
  playerPortrait_->PortraitLoaded.subscribe(this, [this](auto&) { PortraitEntryLoaded(*this); });
  playerPortrait_->SetPortrait(portrait.databaseId);
}

void PortraitEntry::Toggle(bool active) {
  const float light = active ? 1 : 0.5f;
  playerPortrait_->setColor({light, light, light, 1});
  checkSprite_->setActive(active);
}

}  // namespace quav
