#include "menus/hotel/hotel_menu_script.h"

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "island/grid/grid.h"
#include "island/grid/grid_chunk.h"
#include "island/grid/object_placement_args.h"
#include "island/structures/ui_hotel.h"
#include "localization/vyk_localization.h"
#include "menus/hotel/hotel_entry_script.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

// The grid runs it: the menu makes room for the island then.
Routine<> takeOut(Ref<UIHotel> hotel, MonsterPtr guest) {
  const Ref<Grid> island = hotel->grid;
  const GridObject* here = hotel->GridObj();
  if (!here || !here->gridChunk) co_return;
  UIGameEntity* view = co_await island->putIntoHand(*guest->staticData, *here->gridChunk, here->cell, false);
  if (!view) co_return;
  view->setInstanceItem(guest);
  island->whenPlaced(*island,
                     [island](const ObjectPlacementArgs& placed) { island->PlaceFromStorage(placed); });
  if (hotel) hotel->ReturnAfterPlacement();
}

}  // namespace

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
    // Who taps wants the same as who drags.
    entry.draggableToGrid->ElementClicked.subscribe(&hotel, [this, &hotel, monster] {
      if (!hotel.grid->MovingEntity && !leaving_.running())
        leaving_ = hotel.grid->startRoutine(takeOut(hotel, monster));
    });
  }
  emptyHotelLabel_->object().setActive(grid_->object().children().empty());
  grid_->reposition();
}

}  // namespace quav
