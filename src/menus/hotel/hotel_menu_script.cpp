#include "menus/hotel/hotel_menu_script.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "island/structures/ui_hotel.h"
#include "localization/vyk_localization.h"
#include "menus/hotel/hotel_entry_script.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {

void HotelMenuScript::describe(TypeBuilder<HotelMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&HotelMenuScript::grid_, &HotelMenuScript::reparentTarget_, &HotelMenuScript::emptyHotelLabel_,
             &HotelMenuScript::entryTemplate_>();
}

void HotelMenuScript::Init() {
  MenuScript::Init();
  ScaleToScreen();
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  emptyHotelLabel_->setText(
      Localize_Get(island == coreIslandId() ? "LABEL_HOTEL_EMPTY" : "LABEL_OUTERHOTEL_EMPTY"));
  DisplayEntries(GameServerState::Instance().activePlayer->getStorageMonsters(island));
}

void HotelMenuScript::DisplayEntries(const std::vector<MonsterPtr>& monsters) {
  auto& hotel = target->require<UIHotel>();
  for (const MonsterPtr& monster : monsters) {
    if (monster->isBusy() || !monster->getMonsterStatic()) continue;
    auto& entry = entryTemplate_->copy(scene(), &grid_->object()).require<HotelEntryScript>();
    entry.Init(monster);
    entry.draggableToGrid->reparentTarget = reparentTarget_;
    // This menu makes room for the island then.
    entry.draggableToGrid->DraggedToGrid.subscribe(&hotel,
                                                   [&hotel](auto&, Grid&) { hotel.ReturnAfterPlacement(); });
  }
  emptyHotelLabel_->object().setActive(grid_->object().children().empty());
  grid_->reposition();
}

}  // namespace quav
