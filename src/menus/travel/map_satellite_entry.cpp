#include "menus/travel/map_satellite_entry.h"

#include <fmt/format.h>

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "commands/star_chart/star_chart.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "island/camera_scroller.h"
#include "island/game_state_manager.h"
#include "island/travelling.h"
#include "localization/vyk_localization.h"
#include "menus/travel/satellite_help_menu_script.h"
#include "model/catalogue/islands/island_static.h"
#include "model/player/entities/structure.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/profile.h"
#include "model/rules/rift.h"
#include "model/rules/roles.h"
#include "model/rules/schedules/schedules.h"
#include "model/rules/work.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

bool hasRiftResult(std::int32_t islandId) {
  const GameServerState& game = GameServerState::Instance();
  std::int32_t riftId = -1;
  if (!game.uiPlayer->findRift(islandId, riftId)) return false;
  const auto rift = findStructure(*game.uiPlayer, riftId);
  return rift && craftingProgress(*rift, game.getTime()).complete > 0;
}

}  // namespace

void MapSatelliteEntry::describe(TypeBuilder<MapSatelliteEntry>& type) {
  type.base<Component>();
  type.needs<&MapSatelliteEntry::islandSprite_, &MapSatelliteEntry::islandButton_,
             &MapSatelliteEntry::islandNameLabel_, &MapSatelliteEntry::monsterLevelLabel_,
             &MapSatelliteEntry::monstersTeleportedLabel_, &MapSatelliteEntry::unavailableLabel_,
             &MapSatelliteEntry::here_>();
  type.fields<&MapSatelliteEntry::riftRemainingTime_, &MapSatelliteEntry::riftSticker_,
              &MapSatelliteEntry::riftNotification_>();
  type.operation("Travel", &MapSatelliteEntry::Travel);
  type.operation("DisplayIslandInfo", &MapSatelliteEntry::DisplayIslandInfo);
}

void MapSatelliteEntry::Init(const IslandStatic& shown, const std::shared_ptr<Sprite>& picture) {
  island = &shown;
  object().setName(shown.islandName);
  islandNameLabel_->setText(VykLocalization::getString(shown.islandName));
  monsterLevelLabel_->setText(VykLocalization::getString("LABEL_ISLAND_TELEPORT_LEVEL",
                                                         {{"{LEVEL}", std::to_string(shown.teleportLevel)}}));
  monsterLevelLabel_->object().setActive(&shown != coreIsland());
  monstersTeleportedLabel_->setText(
      GameServerState::Instance().local->OwnedOfTotalMonsterString(shown.databaseId));
  unavailableLabel_->object().setActive(false);
  islandSprite_->setSprite(picture);
  const GameStateManager& world = GameStateManager::Instance();
  here_->setActive(world.currentIslandInstance && world.GetCurrentIslandId() == shown.databaseId);
}

void MapSatelliteEntry::SetEnabled(bool enabled, bool allowUnavailable) {
  islandButton_->setUsable(enabled, Change::atOnce);
  const bool isUnavailable = !enabled && allowUnavailable;
  unavailableLabel_->object().setActive(isUnavailable);
  if (isUnavailable) monsterLevelLabel_->object().setActive(false);
}

void MapSatelliteEntry::UpdateRiftIndicator() {
  if (!island || !riftSticker_) return;
  const auto schedules = Schedules::Instance();
  const bool isUnlocked = schedules && isRiftUnlocked();
  const bool hasResult = isUnlocked && hasRiftResult(island->databaseId);
  const bool isOpen = isUnlocked && schedules->IsAnyRiftOpenOnIsland(island->databaseId);
  riftNotification_->setActive(hasResult);
  riftSticker_->setActive(isOpen || hasResult);
  riftRemainingTime_->setText(
      isOpen ? Utils::FormatTimePXNFormat(schedules->GetShortestRiftTimeOnIsland(island->databaseId))
             : VykLocalization::getString("CHROMATIC_RIFT_CLOSED"));
}

// The map closes, and this entry with it, before the trip begins.
Routine<> MapSatelliteEntry::travel() {
  const GameStateManager& world = GameStateManager::Instance();
  const std::int32_t islandId = island->databaseId;
  if (world.isTransitingIslands() || world.GetCurrentIslandId() == islandId) co_return;
  if (!co_await openIsland(islandId)) co_return;
  UIManager::Instance()->PopAll();
  travelTo(islandId);
}

void MapSatelliteEntry::DisplayIslandInfo() {
  UIManager::Instance()->PopMenu();
  SatelliteHelpMenuScript::showMonsters(island->databaseId, "menu_map");
}

// --- ZodiacSatelliteEntry

void ZodiacSatelliteEntry::describe(TypeBuilder<ZodiacSatelliteEntry>& type) {
  type.base<MapSatelliteEntry>();
  type.needs<&ZodiacSatelliteEntry::gazeButton_, &ZodiacSatelliteEntry::zodiacDetails_,
             &ZodiacSatelliteEntry::zodiacDiceSwirl_, &ZodiacSatelliteEntry::zodiacDiceLabel_>();
  type.operation("Gaze", &ZodiacSatelliteEntry::Gaze);
}

void ZodiacSatelliteEntry::Init(const IslandStatic& shown, const std::shared_ptr<Sprite>& picture) {
  MapSatelliteEntry::Init(shown, picture);
  const bool isVisiting = GameServerState::Instance().isVisiting();
  const bool isLocked = GameServerState::Instance().activePlayer->info.level < shown.level;
  const bool isFree = hasDailySpin();
  const std::int64_t dice = getPlayerItem(SpinnerSpinID());
  monsterLevelLabel_->setText(
      isLocked
          ? VykLocalization::getString("LABEL_UNLOCKS_AT_LEVEL", {{"{LEVEL}", std::to_string(shown.level)}})
          : VykLocalization::getString("LABEL_FREE_ROLL"));
  monsterLevelLabel_->object().setActive(isLocked || isFree);
  zodiacDetails_->setActive(!isLocked && !isFree && !isVisiting);
  zodiacDiceLabel_->setText(fmt::format("x {}", dice));
  zodiacDiceSwirl_->setActive(dice > 0);
  gazeButton_->object().setActive(!isVisiting);
  const bool isOverTheChart = GameStateManager::Instance().currentIslandInstance == nullptr;
  gazeButton_->setUsable(!isOverTheChart && !isLocked);
}

void ZodiacSatelliteEntry::Gaze() {
  if (const CameraScroller* camera = CameraScroller::main(scene())) camera->saveCameraSettings();
  UIManager::Instance()->PopAll();
  GameStateManager::Instance().LoadZodiacCharts();
}

}  // namespace quav
