#include "client/game_server_state.h"

#include "base/enum_names.h"
#include "base/log.h"
#include "client/automatic_commands.h"
#include "client/local/local_data.h"
#include "client/saves/save_files.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_session.h"
#include "commands/command_table.h"
#include "commands/friends/visiting.h"
#include "commands/structures/speedups.h"
#include "engine/engine.h"
#include "foundation/device/client_version.h"
#include "foundation/files/vfs.h"
#include "foundation/singletons/per_engine.h"
#include "json/json_serializer.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/last_viewed.h"
#include "model/game/metrics_data.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/ports/login_port.h"
#include "model/ports/metrics_port.h"
#include "model/ports/store_port.h"
#include "model/ports/world_port.h"
#include "model/rules/coupons.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr const char* staticDataLocation = "playerState:staticData.sav";  // plain text

std::unique_ptr<GameServerState>& instance() {
  static auto& one = *new PerEngine<std::unique_ptr<GameServerState>>;
  return *one;
}

// What outlives the game: the next one shows why the last one ended.
struct Reset {
  bool isGoingOn = false;
  std::string message;
};
PerEngine<Reset>& reset() {
  static auto& reset = *new PerEngine<Reset>;
  return reset;
}

}  // namespace

// --- the one instance

GameServerState& GameServerState::Instance() {
  if (!instance()) {
    install();
    instance().reset(new GameServerState);
  }
  return *instance();
}
bool GameServerState::InstanceExists() { return instance() != nullptr; }
void GameServerState::install() {
  setInstance([]() -> GameServerStateBase& { return Instance(); });
}
void GameServerState::Initialize() {
  install();
  finishSaving();
  instance().reset();
}
void GameServerState::finishSaving() {
  if (!InstanceExists()) return;
  try {
    instance()->saves->finish();
  } catch (const std::exception&) {
    Log::currentException("the last save");
  }
}

GameServerState::GameServerState()
    : connectionStatus(std::make_unique<ConnectionStatus>()),
      session(std::make_unique<ServerSession>(*this)),
      sender(std::make_unique<CommandSender>(*this)),
      playerSync(std::make_unique<PlayerSync>(*this)),
      saves(std::make_unique<SaveFiles>(*this)),
      local(std::make_unique<LocalData>(*this)),
      automatics(std::make_unique<AutomaticCommands>(*this)) {
  if (const std::int32_t revision = ClientVersion::Revision(); revision > 0) clientVersion = revision;
  addCommands(commandClasses);
  ResetHelper::Register(*this);
}
GameServerState::~GameServerState() = default;

// --- what the player does

void GameServerState::applyBestOffer(ServerCommand& command) const {
  command.setOffer(findBestOffer(command, false));
}

ValidationCode GameServerState::commandValidate(ServerCommand& command) {
  const ValidationCode code = command.valid(*activePlayer);  // completes the command, so it runs in any case
  const bool isAllowed = !isVisiting() || command.worksOnVisits();
  return isAllowed ? code : ValidationCode::IS_VISITING;
}

bool GameServerState::isValidCommand(ServerCommand& command, bool showError) {
  const ValidationCode code = commandValidate(command);
  if (code != ValidationCode::SUCCESS && showError) {
    InterfacePort::current().DisplayNotification(std::string("ERROR_") + nameOf(code));
  }
  return code == ValidationCode::SUCCESS;
}

void GameServerState::commandExecute(const std::shared_ptr<ServerCommand>& command) {
  if (isVisiting() && !command->worksOnVisits()) return;
  enqueueCommand(command);
}

ValidationCode GameServerState::tryCommand(const std::shared_ptr<ServerCommand>& command) {
  applyBestOffer(*command);
  const ValidationCode code = commandValidate(*command);
  if (code == ValidationCode::SUCCESS) enqueueCommand(command);
  return code;
}

void GameServerState::enqueueCommand(const std::shared_ptr<ServerCommand>& command) {
  // No restart could read it again, so what it does would be lost.
  if (!commandClasses.knows(command->commandType()))
    throw ArgumentError("src/commands/every_command.h does not list " + command->commandName());
  try {
    processGameCommand(*command);
  } catch (...) {
    // It has left a player half-way that no server knows. The next frame takes its traces away.
    isActivePlayerBroken_ = true;
    throw;
  }
  const CommandAttributes& attributes = sender->combinedCommandAttribute;
  if (attributes.getDebugSetting("DEBUG_PLAYER_XP") != 0) {
    command->playerLevelAfter = activePlayer->info.level;
    command->playerXpAfter = activePlayer->inventory.count(XPID());
  }
  if (attributes.getDebugSetting("DEBUG_PLAYER_RNG") != 0) command->rngAfter = activePlayer->questRNG;
  postprocessEnqueueCommand(command);
  CommandExecuted(*command);
}

void GameServerState::postprocessEnqueueCommand(const std::shared_ptr<ServerCommand>& command) {
  saves->recordCommand(currentQueue->Add(command));
  sender->lastCommandTime = now();
  const ServerCommand& deed = command->inner();
  const bool isLastAdCoin = deed.commandType() == GameStructureSpeedupAd::commandCode &&
                            activePlayer->inventory.count(AdCoinID()) < 1;
  if (isLastAdCoin || deed.isAwaited()) sender->internalForceCommandsNow();
  automatics->checkInvisibleQuests();
}

MetricsData& GameServerState::processGameCommandInternal(ServerCommand& command) {
  static MetricsData noMetrics;
  command.executed = true;
  command.internalProcess(*activePlayer, noMetrics);
  return noMetrics;
}

void GameServerState::checkPlayerLevel() {
  const std::int32_t before = activePlayer->info.level;
  GameServerStateBase::checkPlayerLevel();
  const std::int32_t level = activePlayer->info.level;
  if (level == before || !isForFrontEnd) return;
  WorldPort::current().SyncUI();
  saves->setDirtyLocal();
  const bool hasRated = local->playerOptions.rateGame.revision == clientVersion;
  InterfacePort& menus = InterfacePort::current();
  if (level % 5 == 0 && !hasRated && menus.hasStorePage()) menus.QueueMenu("menu_rategame");
  sender->internalForceCommandsNow();
}

// --- from the start of the program to its end

void GameServerState::Init() {
  LoginPort& login = LoginPort::current();
  login.OnLoginSuccess.subscribe(this, [this](const LoginInformation& who, bool isOther) {
    session->loginInformation = who;
    if (isOther) {
      kickUser();
    } else if (!disableServer && lastSaveSnapshot && saves->isOfOtherAccount()) {
      // The game has started without anybody. That must not replace what this player has saved.
      lastSaveSnapshot.reset();
      Login();
    }
  });
  login.OnLoginError.subscribe(this, [this] { kickUser("GAME_SERVER_LOGIN_FAILED"); });
  login.OnLogout.subscribe(this, [this] { kickUser(); });
  // Without a server, what is done for a day can be collected later once `answerTo` has seen it done.
  QuestManager::Instance().QuestUpdate.subscribe(this, [this](const QuestPtr& quest, const QuestGoal*) {
    if (disableServer && quest->isGenerated()) sender->internalForceCommandsNow();
  });
  if (const LoginInformation who = login.login(); who.isComplete()) {
    session->loginInformation = who;
    saves->saveLastAccountInfo();
  }
}

void GameServerState::gatherStaticData(int newStaticDataVersion) {
  staticDataVersion = newStaticDataVersion;
  useStaticData(GameStaticState::BuildFromDataRuntime());
  if (!couponList)
    couponList = std::make_shared<CouponList>(*AllData::Instance()->Coupons);  // until a server grants others
}

void GameServerState::useStaticData(std::shared_ptr<GameStaticState> catalogue) {
  staticData = std::move(catalogue);
  // Definitions find each other through the current catalogue, so it must be that first.
  staticData->checkVersionAvailability();
  staticData->hackItemLevelsFromRecipes();
}

void GameServerState::saveStaticData() const {
  const std::string text = staticData->toJson().ToString();
  VFS::WriteFile(staticDataLocation, std::as_bytes(std::span(text)));
}

void GameServerState::loadStaticData() {
  const auto bytes = VFS::ReadFile(staticDataLocation);
  if (!bytes) throw NotFoundError("no catalogue was kept on this device");
  useStaticData(
      std::make_shared<GameStaticState>(DATA_FORMAT_VERSION, JsonObject(JsonSerializer::Decode(*bytes))));
}

void GameServerState::AllDataReady(int newStaticDataVersion) {
  gatherStaticData(newStaticDataVersion);
  Login();
}

void GameServerState::Login() {
  saves->loadStateFile();
  lastViewed->visitsGivenUp = countOutstanding<GameVisitFriend>();  // who waited for them has gone
  StateLoaded();
}

bool GameServerState::ready() const {
  return staticData && activePlayer && (disableServer || !activePlayer->info.userId.empty()) &&
         !session->isAsking() && !playerSync->needPlayerSync && !sender->attemptSyncOutdatedCommands &&
         (disableServer || session->isOpen()) && !session->backendPaused();
}

void GameServerState::update() {
  if (isGameResetting()) return;
  if (isActivePlayerBroken_) restoreActivePlayer();
  saves->saveState();
  local->update();
  connectionStatus->tellChanges();  // an answer may still come while the player is asked what to do
  const bool canPlay = disableServer || session->HasLoginInformation();
  if (session->backendPaused() || !canPlay || !reset()->message.empty()) return;
  if (!dlcAvailability) {
    OnStatusUpdate("LOADING_CHECK_DLC_AVAILABILITY", 0, 0);
    session->askServerAboutDLC();
    return;
  }
  updateFrameTime(internalNowServerTime());
  if (activePlayer) automatics->update();
  if (staticData && !session->isAsking()) {
    playerSync->checkPlayerSync();
    if (delayedPurchase) StorePort::current().Purchase(std::exchange(delayedPurchase, nullptr));
    StorePort::current().update();
    if (activePlayer) sender->checkCommandQueue();
  }
  if (requiresLogout) doLogout();
}

void GameServerState::restoreActivePlayer() {
  isActivePlayerBroken_ = false;
  playerSync->replacePlayer([this] {
    setPlayer(lastSaveSnapshot->deepCopy());
    runUnconfirmedAgain(activePlayer);
  });
  WorldPort::current().SyncPlayerState();
}

void GameServerState::OnAppPause() {
  saves->setDirtySessionData();
  saves->saveState();
}

void GameServerState::returnHome() {
  WorldPort& world = WorldPort::current();
  uiPlayer->hiddenObjectState.RemoveAllCrystals();
  world.transition(
      [this, &world] {
        setPlayer(activePlayer);
        world.SetInputEnabled(false);
        world.LoadIsland(coreIslandId(), true);
      },
      [] { WorldPort::current().SetInputEnabled(true); });
}

void GameServerState::doLogout() {
  requiresLogout = false;
  LoginPort::current().logout();
  resetState();
}

void GameServerState::kickUser(const std::string& message) {
  reset()->message = message;
  resetState();
}

void GameServerState::resetState() {
  if (isGameResetting()) return;
  reset()->isGoingOn = true;
  for (Event<>* event : {&LoginPort::current().OnLoginError, &LoginPort::current().OnLogout}) {
    event->unsubscribeAll(this);
  }
  LoginPort::current().OnLoginSuccess.unsubscribeAll(this);
  // In the next frame, since whoever called this still uses the game.
  Engine::current().post([] { ResetHelper::Reset("Empty", "MainGame", resetComplete); });
}

bool GameServerState::isGameResetting() { return reset()->isGoingOn; }

void GameServerState::resetComplete() {
  reset()->isGoingOn = false;
  if (reset()->message.empty()) return;
  const auto goOn = [] { reset()->message.clear(); };
  if (!InterfacePort::current().DisplayNotification(reset()->message, goOn)) goOn();
}

// --- what the rules ask

std::string GameServerState::getClientHash() const { return ClientVersion::Hash(); }

void GameServerState::internalSetDefaultAttributes(const CommandAttributes& attributes) {
  GameServerStateBase::internalSetDefaultAttributes(attributes);
  sender->combinedCommandAttribute.combineAttributes(attributes);
}

void GameServerState::logOut(bool forgetsPlayer) {
  requiresLogout = true;
  if (forgetsPlayer) saves->clearState();
}
void GameServerState::takePlayer(const std::shared_ptr<PlayerState>& player) {
  playerSync->internalHandleSyncState(player);
}
void GameServerState::launch(const ResponseLaunchCommands& commands) {
  automatics->addServerForcedCommands(commands);
}
void GameServerState::saveScheduleData() { saves->setDirty(LocalGroup::schedules); }

// Whatever goes wrong here must not disturb what is being reported.
void GameServerState::SendMetricEvent(std::string_view name, const std::map<std::string, std::string>& data) {
  try {
    std::map<std::string, std::string> all = data;  // whose own values win
    std::string id = session->loginInformation.userGameId;
    if (id.empty()) id = LoginPort::current().login().userGameId;
    if (!id.empty()) all.insert({{"user_game_id", id}, {"vyk_id", id}});

    const PlayerInfo* info = activePlayer ? &activePlayer->info : nullptr;
    const ReliableLoginInfo& saved = local->loginInfo;  // from before there is a player
    const std::string displayName = info ? info->displayName : saved.displayName.value_or("");
    const std::int32_t level = info ? info->level : saved.level;
    if (!displayName.empty()) all.emplace("display_name", displayName);
    if (level != -1) all.emplace("level", std::to_string(level));
    if (info && info->dateCreated.isValid())
      all.emplace("date_created", std::to_string(info->dateCreated.getLong()));
    MetricsPort::current().LogEvent(std::string(name), all);
  } catch (const std::exception&) {
    Log::currentException("a metric event");
  }
}

}  // namespace quav
