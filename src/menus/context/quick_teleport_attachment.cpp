#include <algorithm>
#include <functional>

#include "menus/context/quick_teleport_attachment.h"

#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/landmarks/ui_teleporter.h"
#include "localization/vyk_localization.h"
#include "menus/context/context_bar_script.h"
#include "menus/context/contextbar_functions.h"
#include "menus/travel/teleporter_menu_script.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/ports/interface_port.h"
#include "model/rules/roles.h"
#include "model/rules/work_results.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

void tellWhoIsOnTheWay(const UITeleporter& teleporter) {
  const auto trip = resultsTeleportCollect(dynamic_cast<const Structure&>(*teleporter.InstanceItem()));
  const auto* island = findDefinition<IslandStatic>(trip.islandId);
  const EntityStatic* kind = trip.monster ? trip.monster->staticData.Object() : nullptr;
  InterfacePort::current().DisplayNotification(VykLocalization::getString(
      "NOTIFICATION_TELEPORT_FULL", {{"{0}", kind ? nameOf(*kind) : ""},
                                     {"{1}", island ? VykLocalization::getString(island->islandName) : ""}}));
}

// The selection goes from the monster to the teleporter, and this attachment with it.
void openTeleporter(std::int32_t islandId, std::int32_t monsterId) {
  const Ref<Grid> grid = GameStateManager::Instance().grid;
  const Ref<UITeleporter> teleporter = grid ? grid->first<UITeleporter>() : nullptr;
  if (!teleporter) return;
  if (teleporter->IsBusy()) return tellWhoIsOnTheWay(*teleporter);
  grid->AttemptSelectEntity(teleporter.get());
  auto* menu = teleporter->ActiveMenu ? teleporter->ActiveMenu->get<TeleporterMenuScript>() : nullptr;
  if (menu) menu->JumpTo(islandId, monsterId);
}

}  // namespace

void QuickTeleportAttachment::describe(TypeBuilder<QuickTeleportAttachment>& type) {
  type.base<PopOutAttachment>();
  type.needs<&QuickTeleportAttachment::gridRoot_, &QuickTeleportAttachment::entryTemplate_>();
}

void QuickTeleportAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  const UIGameEntity* view = SelectedEntity();
  const auto* monster = view ? dynamic_cast<const Monster*>(view->InstanceItem().get()) : nullptr;
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  if (monster && monster->getMonsterStatic() && grid && grid->first<UITeleporter>()) fill(*monster);
  if (gridRoot_->object().children().empty()) {
    contextBar.SetButtonEnabled(button.object().name(), false);
    return object().destroy();
  }
  PopOutAttachment::Init(contextBar, button);
  engine().pointer().anyPressed.subscribe(this, [this, own = Ref(&button)](const SceneObject& pressed) {
    const bool isMeant = pressed.isBelow(gridRoot_->object()) || (own && pressed.isBelow(own->object()));
    if (isVisible() && !isMeant) SetVisible(false);
  });
  auto& frame = object().require<Widget>();
  frame.setWidth(30 + 98 * static_cast<int>(gridRoot_->object().children().size()));
  object().transform().setPosition({-20 - static_cast<float>(frame.width()) / 2, 135, 0});
}

void QuickTeleportAttachment::fill(const Monster& monster) {
  std::vector<const IslandDataContainer*> islands;
  for (const auto& island : GameServerState::Instance().getStaticData()->islandContainers) {
    const IslandStatic* definition = island ? island->IslandInfo.get() : nullptr;
    const bool leadsAway = definition && definition != coreIsland() && definition != zodiacIsland();
    if (leadsAway && monster.getMonsterStatic()->isValidIsland(definition->databaseId)) {
      islands.push_back(island.get());
    }
  }
  std::ranges::stable_sort(islands, std::greater(),
                           [](const auto* island) { return island->IslandInfo->teleportLevel; });
  for (const IslandDataContainer* island : islands) {
    SceneObject& entry = entryTemplate_->copy(scene(), &gridRoot_->object());
    entry.setName(island->IslandInfo->islandName);
    showPicture(entry.require<SpriteWidget>(), island->MapIcon);
    auto& button = entry.require<Button>();
    button.setUsable(monster.getLevel() >= island->IslandInfo->teleportLevel, Change::atOnce);
    button.clicked.subscribe(this, [islandId = island->getDatabaseID(), monsterId = monster.instanceId] {
      openTeleporter(islandId, monsterId);
    });
  }
  gridRoot_->reposition();
}

}  // namespace quav
