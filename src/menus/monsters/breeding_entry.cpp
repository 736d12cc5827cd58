#include "menus/monsters/breeding_entry.h"

#include "engine/scene/template.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/widget_collider.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void BreedingEntry::describe(TypeBuilder<BreedingEntry>& type) {
  type.base<MonsterCard>();
  type.needs<&BreedingEntry::dropSprite>();
  type.fields<&BreedingEntry::smokeParticleTemplate_>();
}

void BreedingEntry::Init(std::shared_ptr<Monster> shown, bool isAvailable) {
  monster = std::move(shown);
  Show(*monster);
  object().setName(monster->getMonsterStatic()->entityName + "-" + monster->name);
  SetActive(isAvailable);
  dropSprite->ElementGrabbed.subscribe(this, [this](auto&) { grabbed(); });
  dropSprite->ElementDropped.subscribe(this, [this](auto&) { EntryDropped(*this); });
  dropSprite->ElementReturnedToOrigin.subscribe(this, [this](auto&) { cameHome(); });
}

void BreedingEntry::SetActive(bool active) {
  dropSprite->object().require<WidgetCollider>().setEnabled(active);
  if (std::exchange(active_, active) != active) setDimmed(object(), !active);
}

void BreedingEntry::grabbed() {
  if (const auto& egg = monster->getMonsterStatic()->Egg) picture_->setSprite(egg);
  if (std::exchange(isInList_, false) && smokeParticleTemplate_) {
    const Vec3 place = dropSprite->object().transform().worldPosition();
    smokeParticleTemplate_->copy(scene(), &object()).transform().setWorldPosition(place);
  }
  EntryGrabbed(*this);
}

void BreedingEntry::cameHome() {
  isInList_ = true;
  showPicture(*picture_, monster->getMonsterStatic()->IconRef);
  EntryReturned(*this);
}

}  // namespace quav
