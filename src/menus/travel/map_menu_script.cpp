#include "menus/travel/map_menu_script.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "foundation/content/obj_load_request.h"
#include "menus/travel/map_satellite_entry.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/core/hud_port.h"

namespace quav {

std::pair<std::int32_t, std::int32_t> travelOrder(const IslandStatic* island) {
  return {island->teleportLevel, island->databaseId};
}

void MapMenuScript::describe(TypeBuilder<MapMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&MapMenuScript::islandTable_, &MapMenuScript::scrollView_, &MapMenuScript::loadingSpinner_,
             &MapMenuScript::satelliteEntryTemplate_>();
}

void MapMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  HudPort::current().Hide();
  startRoutine(Populate());
}

// At once, so that the picture of the old island is without it when a trip begins.
void MapMenuScript::Pop() {
  MenuScript::Pop();
  HudPort& display = HudPort::current();
  display.Enable();
  display.ShowDefault();
  display.Show();
  TransitionComplete();
}

std::vector<MapSatelliteEntry*> MapMenuScript::entries() const {
  return islandTable_->object().allInChildren<MapSatelliteEntry>();
}

// All appear together.
Routine<> MapMenuScript::Populate() {
  const GameServerState& game = GameServerState::Instance();
  std::vector<const IslandStatic*> islands;
  for (const auto& container : game.getStaticData()->islandContainers) {
    if (container && container->IslandInfo.get() != limboIsland()) {
      islands.push_back(container->IslandInfo.get());
    }
  }
  std::ranges::sort(islands, {}, travelOrder);

  SceneObject& table = islandTable_->object();
  table.setActive(false);
  for (const IslandStatic* island : islands) {
    const IslandDataContainer& look = *game.getStaticData()->islandContainer(island->databaseId);
    auto source = satelliteEntryTemplate_;
    if (look.useCustomMapEntry) {
      if (const auto own = co_await WaitForObjLoadRequest(look.customMapTemplate)) source = own;
    }
    const auto picture = co_await WaitForObjLoadRequest(look.MapIcon);
    auto& entry = source->copy(scene(), &table).require<MapSatelliteEntry>();
    entry.Init(*island, picture);
    entry.SetEnabled(!game.isVisiting() || game.uiPlayer->hasIsland(island->databaseId));
  }
  loadingSpinner_->setActive(false);
  table.setActive(true);
  islandTable_->reposition();
  scrollView_->resetPosition();
}

}  // namespace quav
