#include "island/game_state_manager.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "foundation/singletons/per_engine.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_entity_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "island/island_ports.h"
#include "island/landmarks/ui_mailbox.h"
#include "island/transitions.h"
#include "media/midi/midi_manager.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/ports/world_port.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/roles.h"
#include "services/achievement_manager.h"
#include "services/vyk_notifications.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/guiding_notice.h"

namespace quav {
namespace {

std::unique_ptr<GameStateManager>& instance() {
  static auto& instance = *new PerEngine<std::unique_ptr<GameStateManager>>;
  return *instance;
}

std::shared_ptr<const IslandDataContainer> containerOf(std::int32_t islandId) {
  const auto& all = GameServerState::Instance().getStaticData()->islandContainers;
  const auto found = std::ranges::find_if(
      all, [&](const auto& island) { return island && island->getDatabaseID() == islandId; });
  return found == all.end() ? nullptr : *found;
}

}  // namespace

GameStateManager& GameStateManager::Instance() {
  if (!instance()) {
    instance() = std::make_unique<GameStateManager>();
    installIslandPorts();
    VykNotifications::install();
  }
  return *instance();
}

void GameStateManager::Destroy() { instance().reset(); }
GameStateManager::~GameStateManager() { load_.stop(); }

std::int32_t GameStateManager::GetCurrentIslandId() const {
  return currentIsland_ ? currentIsland_->getDatabaseID() : -1;
}

// --- loading

Routine<> GameStateManager::LoadBase() {
  UnLoad();
  if (const auto menus = UIManager::Instance()) co_await menus->startRoutine(menus->LoadHUD());
  SyncUI(false);
  AchievementManager::Instance()->touch();
}

// What stands on an island is shown by the animations beside its icon.
void GameStateManager::PrepareIsland(std::int32_t islandId) {
  const auto island = containerOf(islandId);
  if (!island) return;
  std::set<std::string> paths{island->IslandLevelTemplate.guid};
  for (const WorldEntityPtr& item : GameServerState::Instance().uiPlayer->getIslandItems(islandId)) {
    const EntityStatic* entry = item->staticData;
    if (!entry) continue;  // retired content has no look
    const std::string& icon = entry->IconRef.guid;
    paths.insert(icon.substr(0, icon.rfind('/') + 1) + "idle");
  }
  Engine::current().assets().prepare({paths.begin(), paths.end()});
}

// A game reset ends it together with the menus.
RoutineHandle GameStateManager::LoadIsland(std::int32_t islandId, bool showContextAfter) {
  load_.stop();
  return load_ = UIManager::Instance()->startRoutine(LoadIslandCo(islandId, showContextAfter));
}

Routine<> GameStateManager::LoadIslandCo(std::int32_t islandId, bool showContextAfter) {
  HudPort& display = HudPort::current();
  Scene& scene = Engine::current().scene();
  OnIslandLoadBegin();
  if (const CameraScroller* camera = CameraScroller::main(scene)) camera->saveCameraSettings();
  UnLoad();

  const std::int32_t home = coreIslandId();
  std::shared_ptr<const IslandDataContainer> island = containerOf(islandId == 0 ? home : islandId);
  PrepareIsland(islandId == 0 ? home : islandId);
  const WaitForObjLoadRequest cameraLoad(tuning().DefaultIslandCamera);
  auto level = island ? co_await WaitForObjLoadRequest(island->IslandLevelTemplate) : nullptr;
  if (!level && islandId != 0 && islandId != home) {
    Log::error("Island {} cannot be shown; going home", islandId);
    island = containerOf(home);
    level = co_await WaitForObjLoadRequest(island->IslandLevelTemplate);
  }
  if (!level) throw NotFoundError("there is no island to show");
  if (const auto camera = co_await cameraLoad) {
    islandCamera = camera->copy(scene);
  }
  const auto song = co_await WaitForObjLoadRequest(island->MidiDataFile);

  currentIsland_ = island;  // its chunks ask for it when they are made
  currentIslandInstance = activeSceneRoot = level->copy(scene);
  grid = currentIslandInstance->getInChildren<Grid>();
  if (!grid) throw NotFoundError("the island has no Grid");
  if (CameraScroller* camera = CameraScroller::main(scene)) {
    connectMenus(*camera, *grid);
    camera->setGrid(*grid);
  }
  if (song) MidiManager::Instance()->Load(*song, -0.1, false);
  grid->SyncGridToData();
  display.showIsland(GameServerState::Instance().isVisiting());
  tellOfMail();

  co_await until([this] { return !grid || grid->GridEntitiesLoaded; });
  if (!grid) co_return;
  IslandLoadComplete();
  grid->startRoutine(startSong(grid));
  const bool isHome = GetCurrentIslandId() == home && !GameServerState::Instance().isVisiting();
  if (isHome) TutorialPort::current().LaunchTutorial();
  if (showContextAfter) display.Enable();
}

// Two who say the same would be two trips at once.
void GameStateManager::setTransitingIslands(bool isTransiting) {
  if (std::exchange(isTransitingIslands_, isTransiting) == isTransiting)
    Log::error("Trying to set isTransitingIslands to the same value as it currently is");
}

bool GameStateManager::isComing() const { return load_.running() && !(grid && grid->SyncToGridComplete); }

// Once all voices are there.
Routine<> GameStateManager::startSong(Ref<Grid> island) {
  co_await until([island] { return !island->HasAsyncLoads(); });
  MidiManager::Instance()->Play();
}

// Once each time the game runs. Later the mailbox tells it by itself.
void GameStateManager::tellOfMail() {
  const GameServerState& game = GameServerState::Instance();
  if (!showNewMailNotification || game.isVisiting() || !game.uiPlayer) return;
  const Mailbox* mailbox = game.uiPlayer->info.tutorialComplete ? game.uiPlayer->mailbox.get() : nullptr;
  if (!mailbox || !mailbox->hasNews()) return;
  showNewMailNotification = false;
  if (GetCurrentIslandId() != coreIslandId())  // where no way leads to it
    return void(InterfacePort::current().DisplayNotification("CHECK_MAILBOX"));
  GuidingNotice::show("menu_popup_mail", "CHECK_MAILBOX", [island = grid] {
    UIMailbox* mailbox = island ? island->first<UIMailbox>() : nullptr;
    if (mailbox) island->AttemptSelectEntity(mailbox);
  });
}

void GameStateManager::LoadZodiacCharts(std::function<void()> whenCovered) {
  const auto show = [self = Ref(this), menus = UIManager::Instance()]() -> Routine<> {
    if (self && menus) co_await menus->startRoutine(self->loadStarChart());
  };
  FadeTransition{.fadeToColor = {0.1098f, 0.0117f, 0.1647f, 1},
                 .loadRoutine = show,
                 .OnTransitionStarted = [] { WorldPort::current().SetInputEnabled(false); },
                 .OnScreenObscured = std::move(whenCovered),
                 .OnTransitionComplete = [] { WorldPort::current().SetInputEnabled(true); }}
      .start(Engine::current().scene());
}

// When it cannot be had the player stays where they are, or comes home.
Routine<> GameStateManager::loadStarChart() {
  const auto menus = UIManager::Instance();
  const bool hasChart = menus && menus->zodiacChartsTemplate;
  const auto chart = hasChart ? co_await WaitForObjLoadRequest(menus->zodiacChartsTemplate) : nullptr;
  if (!chart) {
    InterfacePort::current().DisplayNotification("ERROR_UNKNOWN_FAILURE");
    if (!currentIslandInstance) co_return co_await LoadIslandCo(coreIslandId(), true);
    HudPort::current().ShowDefault();
    co_return HudPort::current().Show();
  }
  Log::info("Loading: Zodiac Charts");
  const std::int32_t island = currentIsland_ ? GetCurrentIslandId() : coreIslandId();
  UnLoad();
  activeSceneRoot = chart->copy(Engine::current().scene());
  activeSceneRoot->send("ReturnTo", island);  // when the player leaves the chart
}

void GameStateManager::UnLoad() {
  if (grid) grid->CloseMenus();
  HudPort::current().Disable();
  HudPort::current().ClearAttachedEntities();
  if (UIEntityManager::Exists()) UIEntityManager::Instance()->Clear();
  if (activeSceneRoot) activeSceneRoot->destroy();
  if (currentIslandInstance && MidiManager::Exists()) MidiManager::Instance()->Unload();
  if (islandCamera) islandCamera->destroy();
  activeSceneRoot = currentIslandInstance = islandCamera = nullptr;
  grid = nullptr;
  currentIsland_ = nullptr;
}

// --- another player

void GameStateManager::SyncPlayerState() {
  if (grid) grid->SyncGridToData();
  SyncUI(false);
  if (!GameServerState::Instance().isVisiting()) TutorialPort::current().LaunchTutorial();
  PlayerStateSynced();
}

void GameStateManager::SyncUI(bool tweenXp) {
  HudPort& display = HudPort::current();
  display.SetCurrencies();
  if (tweenXp && !GameServerState::Instance().isVisiting()) {
    display.TweenXp();
  } else {
    display.SetXpImmediate();
  }
}

}  // namespace quav
