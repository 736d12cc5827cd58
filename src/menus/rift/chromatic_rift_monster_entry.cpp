#include "menus/rift/chromatic_rift_monster_entry.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void ChromaticRiftMonsterEntry::describe(TypeBuilder<ChromaticRiftMonsterEntry>& type) {
  type.base<MonsterCard>();
  type.needs<&ChromaticRiftMonsterEntry::dropSprite, &ChromaticRiftMonsterEntry::coinCostLabel_>();
}

void ChromaticRiftMonsterEntry::Init(std::shared_ptr<Monster> monster, std::int64_t coinCost) {
  ReferenceMonster = std::move(monster);
  Show(*ReferenceMonster);
  const MonsterStatic& kind = *ReferenceMonster->getMonsterStatic();
  showPicture(*picture_, kind.AdultIconRef);
  object().setName(kind.entityName + "-" + ReferenceMonster->name);
  coinCostLabel_->setText(std::to_string(coinCost));
  dropSprite->ElementGrabbed.subscribe(this, [this](auto&) { EntryGrabbed(*this); });
  dropSprite->ElementDropped.subscribe(this, [this](auto&) { EntryDropped(*this); });
}

}  // namespace quav
