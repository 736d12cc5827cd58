#include "menus/hotel/hotel_entry_script.h"

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/player/entities/monster.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void HotelEntryScript::describe(TypeBuilder<HotelEntryScript>& type) {
  type.base<MonsterCard>();
  type.needs<&HotelEntryScript::draggableToGrid>();
}

void HotelEntryScript::Init(std::shared_ptr<Monster> shown) {
  monster = std::move(shown);
  const MonsterStatic& kind = *monster->getMonsterStatic();
  object().setName(kind.entityName + "-" + monster->name);
  Show(*monster);
  // Away from home they are grown-up, and levels mean nothing.
  if (!kind.AdultIconRef.isNull() && GameStateManager::Instance().GetCurrentIslandId() != coreIslandId()) {
    showPicture(*picture_, kind.AdultIconRef);
    monsterLevelLabel_->object().parent()->setActive(false);
  }
  draggableToGrid->entityStatic = &kind;
  draggableToGrid->worldEntity = monster;
}

}  // namespace quav
