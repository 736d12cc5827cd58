#include "menus/start/game_start_load_screen.h"

#include "base/enum_names.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "client/saves/save_files.h"
#include "client/server/server_addresses.h"
#include "client/sign_in/vyk_auth.h"
#include "client/support/csr_log_monitor.h"
#include "commands/mail/mail.h"
#include "commands/star_chart/star_chart.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "foundation/content/obj_load_request.h"
#include "foundation/files/vfs.h"
#include "foundation/singletons/per_engine.h"
#include "foundation/singletons/resource_cleanup.h"
#include "island/game_state_manager.h"
#include "localization/localization_manager.h"
#include "menus/start/island_load_resume_ads.h"
#include "menus/start/loading_screen.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/player/player_state.h"
#include "model/ports/world_port.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/roles.h"
#include "services/ads/ad_data_requester.h"
#include "services/metrics_bridge.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/notification_script.h"

namespace quav {
namespace {

struct StartEvents {
  Event<> islandLoaded;
  Event<bool> complete;
};
PerEngine<StartEvents>& startEvents() {
  static auto& events = *new PerEngine<StartEvents>;
  return events;
}

// While the player looks at their account, or reads what the login has cost them, the game waits.
bool isPlayerReading() {
  const auto menus = UIManager::Instance();
  return menus && menus->TopMenu();
}

// There is something new on it today, for players who can already go there by themselves.
bool beginsOnStarChart() {
  const GameServerState& game = GameServerState::Instance();
  const auto menus = UIManager::Instance();
  const PlayerInfo& player = game.activePlayer->info;
  if (!player.tutorialComplete || !menus || !menus->zodiacChartsTemplate) return false;
  if (zodiacIsland() && player.level < zodiacIsland()->level) return false;
  if (game.activePlayer->getActiveBoardProgress()) return hasDailySpin();
  return SpinnerBoardStatic::GetAssociatedFreeBoard(game.getTime()) != 0;
}

}  // namespace

Event<>& GameStartLoadScreen::onIslandLoadComplete() { return startEvents()->islandLoaded; }
Event<bool>& GameStartLoadScreen::onGameStartLoadComplete() { return startEvents()->complete; }

void GameStartLoadScreen::describe(TypeBuilder<GameStartLoadScreen>& type) {
  type.base<Component>();
  type.fields<&GameStartLoadScreen::LoadGameUI_, &GameStartLoadScreen::LoadStatusObject_,
              &GameStartLoadScreen::LoginButton_, &GameStartLoadScreen::LoadGameUIStatusLabel_,
              &GameStartLoadScreen::seenFirst_, &GameStartLoadScreen::allDataRef_>();
  type.operation("login", &GameStartLoadScreen::login);
  type.operation("stopServer", &GameStartLoadScreen::stopServer);
}

void GameStartLoadScreen::tellTime(const char* event) {
  const std::int64_t now = engine().clock().calendarMillis();
  GameServerState::Instance().SendMetricEvent(event, {{"time", std::to_string(now - gameStartTime_)}});
  gameStartTime_ = now;
}

template <class Work>
Routine<> GameStartLoadScreen::orTryAgain(Work work) {
  try {
    co_await std::move(work);
  } catch (const std::exception&) {
    Log::currentException("on the way to the island");
    offerToTryAgain();
  }
}

// --- signing in

void GameStartLoadScreen::OnStarted() {
  MetricsBridge::Init(GameEnvironment());
  ResourceCleanup::Instance()->touch();
  gameStartTime_ = engine().clock().calendarMillis();
  CSRLogMonitor::Initialize();
  IslandLoadResumeAds::Instance()->touch();
  AdDataRequester::Instance()->touch();
  GameServerState& game = GameServerState::Instance();
  game.setClock(engine().clock());
  game.local->loginInfo.loginUpdate.subscribe(this, [this](const ReliableLoginInfo& info) {
    if (info.displayName && info.level > 0) startRoutine(compareAccount(info.userGameId));
  });
  const auto content = GlobalLookupManager::Instance();
  content->OnStatusUpdate.subscribe(this, &GameStartLoadScreen::DoStatusUpdate);
  content->OnError.subscribe(this, &GameStartLoadScreen::OnDLCError);
  std::vector<std::string> early;
  for (const TemplateRef& reference : seenFirst_) early.push_back(reference.guid);
  engine().assets().prepare(std::move(early));
  if (content->error == GlobalLookupManager::DLCError::None) {
    DoStatusUpdate({"LOADING_PREPARING"});
    start_ = startRoutine(orTryAgain(InitializeGame()));
  } else {
    DoStatusUpdate({"LOADING_DLC_ERROR"});
  }
  tellVolume();
}

Routine<> GameStartLoadScreen::InitializeGame() {
  VFS::SetReservedSpaceMB(reservedMegabytes);
  VFS::OnLowSpace().subscribe(this, &GameStartLoadScreen::OnLowSpace);
  co_await GlobalLookupManager::Instance()->Startup();
  // Without a server the game belongs to this device, whoever has an account.
  if (GameServerState::disableServer) {
    co_await startServer();
    co_return;
  }

  const auto account = VykAuth::Instance();
  const bool hasLogin = account->hasSaveData();
  if (hasLogin && account->isLoggedOut()) {
    showLoginButton(true);
    if (LoadGameUI_) LoadGameUI_->ShowAccountInfoButton();
    co_return;
  }
  listenToLogin();
  DoStatusUpdate({"AUTH_OPENING"});
  hasLogin ? account->silentLogin() : account->login();
}

void GameStartLoadScreen::login() {
  listenToLogin();
  if (LoadGameUI_) LoadGameUI_->ShowCancelLoginButton();
  DoStatusUpdate({"AUTH_OPENING"});
  VykAuth::Instance()->login();
}

void GameStartLoadScreen::stopServer() { GameServerState::Instance().doLogout(); }

void GameStartLoadScreen::showLoginButton(bool visible) {
  if (LoadStatusObject_) LoadStatusObject_->setActive(!visible);
  if (LoginButton_) LoginButton_->setActive(visible);
}

// For one answer.
void GameStartLoadScreen::listenToLogin() {
  stopListeningToLogin();
  showLoginButton(false);
  AuthClientPlugin& overlay = *VykAuth::Instance()->Plugin;
  overlay.OnLoginSuccess.subscribe(this, [this](const AuthClientLoginData&) {
    stopListeningToLogin();
    start_ = startRoutine(orTryAgain(startServer()));
  });
  overlay.OnLoginCancelled.subscribe(this, [this] {
    stopListeningToLogin();
    showLoginButton(true);
    if (LoadGameUI_) LoadGameUI_->ShowAccountInfoButton();
  });
  overlay.OnLoginError.subscribe(this, [this](AuthClientPlugin::AuthClientError code, const std::string&) {
    stopListeningToLogin();
    // What failed without being asked for only leaves the button.
    if (code == AuthClientPlugin::AuthClientError::AC_ERROR_SILENT_LOGIN_FAILED) return showLoginButton(true);
    if (code == AuthClientPlugin::AuthClientError::AC_ERROR_LOADING) return offerToBeginAnew();
    showError(nameOf(code));
  });
}

void GameStartLoadScreen::stopListeningToLogin() {
  AuthClientPlugin& overlay = *VykAuth::Instance()->Plugin;
  overlay.OnLoginSuccess.unsubscribeAll(this);
  overlay.OnLoginCancelled.unsubscribeAll(this);
  overlay.OnLoginError.unsubscribeAll(this);
}

// --- content, catalogue and player

Routine<> GameStartLoadScreen::startServer() {
  GameStateManager::Destroy();
  tellTime("time_before_startserver");
  DoStatusUpdate({"LOADING_INITIALIZE_SERVER_STATE"});
  GameServerState& game = GameServerState::Instance();
  game.Init();
  DoStatusUpdate({"LOADING_INITIALIZE_GAME_STATE_MANAGER"});
  GameStateManager::Instance();
  serverStateReady_ = true;
  DoStatusUpdate({"LOADING_INITIALIZE_RUN_SERVER"});
  game.OnStatusUpdate.subscribe(this, [this](const std::string& status, int part, int whole) {
    DoStatusUpdate({status, static_cast<float>(part), static_cast<float>(whole)});
  });
  runningRoutine_ = true;
  if (!GameServerState::disableServer && LoadGameUI_) LoadGameUI_->ShowCancelLoginButton();
  co_await until([&game] { return game.dlcAvailability != nullptr; });
  tellTime("time_dlcready");
  game.OnStatusUpdate.unsubscribeAll(this);

  DoStatusUpdate({"LOADING_COMMON_RESOURCES"});
  const auto content = GlobalLookupManager::Instance();
  content->OnRequestLargeDownload = [self = Ref(this)](const std::string& size) {
    if (self) self->startRoutine(self->askForDownload(size));
  };
  co_await content->UpdateDLC(game.dlcAvailability->versionId, game.dlcAvailability->dlcAddress);
  content->OnRequestLargeDownload = nullptr;
  content->loadPackaged();
  tellTime("time_update_dlc");
  if (content->serverVersion != content->localVersion) {
    co_await content->LoadBundleAsync("texts.bundle", true);
    readTextsAgain();
  }
  if (LoadGameUI_) LoadGameUI_->startRoutine(LoadGameUI_->LoadTip());
  co_await AllData::PerformLoad(allDataRef_);
  tellTime("time_data_load");
  co_await until([&game] { return game.ready(); });
  tellTime("time_gameserverstate_ready");
  if (game.saves->hasLostPlayer) co_await notify("SAVE_SET_ASIDE");
  co_await until([] { return !isPlayerReading(); });
  co_await PerformLoadPlayerState(coreIslandId());

  GameStateManager::Instance().IslandLoadComplete.subscribe(this, [this] {
    GameStateManager::Instance().IslandLoadComplete.unsubscribeAll(this);
    Log::info("GAMESTATEMANAGER: Island Load Complete.");
    onIslandLoadComplete()();
  });
  if (const auto menus = UIManager::Instance()) menus->PopAll();
  game.SendMetricEvent("game_loaded", {});
  tellTime("time_game_loaded");
  engine().platform().notifications().requestPermission();
  onGameStartLoadComplete()(false);
}

Routine<> GameStartLoadScreen::PerformLoadPlayerState(std::int32_t islandId) {
  DoStatusUpdate({"LOADING_PLAYER_STATE"});
  GameServerState& game = GameServerState::Instance();
  GameStateManager::Instance().UnLoad();
  co_await until([&game] { return game.ready(); });
  GameStateManager::Instance().PrepareIsland(islandId);
  co_await GameStateManager::Instance().LoadBase();
  game.tryCommand(game.command<GameMailRefresh>());
  beginsOnStarChart() ? LoadZodiacCharts() : LoadIsland(islandId);
}

// --- the first thing to see

void GameStartLoadScreen::giveWay() {
  WorldPort::current().SetInputEnabled(false);
  if (LoadGameUI_) LoadGameUI_->object().destroy();
  if (const auto menus = UIManager::Instance()) menus->ClearPreloadedTemplates();
}

void GameStartLoadScreen::LoadIsland(std::int32_t islandId) {
  WorldPort::current().transition(
      [this, islandId] {
        giveWay();
        startRoutine(orTryAgain(GameStateManager::Instance().LoadIsland(islandId, true)));
      },
      [] { WorldPort::current().SetInputEnabled(true); });
}

void GameStartLoadScreen::LoadZodiacCharts() {
  GameStateManager::Instance().LoadZodiacCharts([self = Ref(this)] {
    if (!self) return;  // a reset came first
    self->giveWay();
    HudPort::current().Enable();
    TutorialPort::current().LaunchTutorial();  // finds nothing to teach, so that the HUD has all its buttons
  });
}

}  // namespace quav
