#include "menus/travel/map_menu_script.h"

#include <algorithm>
#include <optional>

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

// All appear together, so all that they need is asked for before the first is waited for.
Routine<> MapMenuScript::Populate() {
  struct Island {
    const IslandStatic* data;
    WaitForObjLoadRequest<Sprite> picture;
    std::optional<WaitForObjLoadRequest<Template>> ownEntry;
  };
  const GameServerState& game = GameServerState::Instance();
  std::vector<Island> islands;
  for (const auto& look : game.getStaticData()->islandContainers) {
    if (!look || look->IslandInfo.get() == limboIsland()) continue;
    islands.push_back({look->IslandInfo.get(), WaitForObjLoadRequest(look->MapIcon), {}});
    if (look->useCustomMapEntry) islands.back().ownEntry.emplace(look->customMapTemplate);
  }
  std::ranges::sort(islands, {}, [](const Island& island) { return travelOrder(island.data); });

  SceneObject& table = islandTable_->object();
  table.setActive(false);
  for (const Island& island : islands) {
    if (island.picture.keepWaiting()) co_await island.picture;
    auto source = satelliteEntryTemplate_;
    if (island.ownEntry) {
      if (const auto own = co_await *island.ownEntry) source = own;
    }
    auto& entry = source->copy(scene(), &table).require<MapSatelliteEntry>();
    entry.Init(*island.data, island.picture.Result());
    entry.SetEnabled(!game.isVisiting() || game.uiPlayer->hasIsland(island.data->databaseId));
  }
  loadingSpinner_->setActive(false);
  table.setActive(true);
  islandTable_->reposition();
  scrollView_->resetPosition();
}

}  // namespace quav
