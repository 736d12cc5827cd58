#include "client/server/player_sync.h"

#include <openssl/evp.h>

#include <algorithm>
#include <array>
#include <set>
#include <utility>

#include "base/log.h"
#include "base/text.h"
#include "client/automatic_commands.h"
#include "client/game_server_state.h"
#include "client/saves/save_files.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/server_session.h"
#include "commands/quests/daily.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/ports/world_port.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/replies/state_sync.h"

namespace quav {
namespace {

// Its bytes read as a text, because that is what the server compares.
std::string md5(std::string_view text) {
  std::array<std::byte, 16> digest;
  unsigned size = 0;
  EVP_Digest(text.data(), text.size(), reinterpret_cast<unsigned char*>(digest.data()), &size, EVP_md5(),
             nullptr);
  return decodeUtf8(digest);
}

bool bringsGoals(ServerCommandQueue& answer) {
  return std::ranges::any_of(answer.commands(), [](const auto& command) {
    return command && (command->commandType() == ResponseRequestQuests::commandCode ||
                       command->commandType() == ResponseReplaceDailyQuest::commandCode);
  });
}

}  // namespace

// --- what the server accepts

void PlayerSync::handleCommandsAccepted(const ResponseCommandsAccepted& response) {
  const std::shared_ptr<ServerCommandQueue> batch = game_.lastSavedQueue;
  if (!batch || !isAnswerTo(*batch, response)) return;

  // As on the server, the batch comes first: what the server adds can change the offers.
  const auto snapshot = game_.lastSaveSnapshot;
  std::vector<JsonObject> confirmed;
  addToSnapshot(*batch, confirmed);
  isAccepted_ = true;
  if (response.commands) runServerCommands(*response.commands);
  isAccepted_ = false;
  if (game_.lastSaveSnapshot != snapshot) {
    // One of them has brought a whole new player, who has done what was in the batch. What the server added
    // after that one is only in the copy that the player sees.
    if (game_.currentQueue->isEmpty()) game_.lastSaveSnapshot = game_.activePlayer->deepCopy();
    confirm(*batch);
    return game_.saves->recordPlayer();
  }
  game_.lastSavedQueue = nullptr;
  if (response.commands && !response.commands->isEmpty()) addToSnapshot(*response.commands, confirmed);
  confirm(*batch);
  game_.saves->recordConfirmed(confirmed);
  if (response.commands && bringsGoals(*response.commands) && !game_.currentQueue->isEmpty())
    letGoalsCatchUp();
}

// An answer that comes twice, or is played again by somebody on the way, must not pay twice. Each session
// counts its batches anew, and only what the server adds can name it. But a server need not name the batch at
// all, and refusing the right answer would stop the game for ever.
bool PlayerSync::isAnswerTo(const ServerCommandQueue& batch, const ResponseCommandsAccepted& response) {
  if (GameServerState::disableServer) return true;
  if (!game_.sender->isBusy()) return false;
  // It was run in a former session, and the server may have kept the answer as it was.
  if (batch.sequenceIndex == 0) return true;
  if (response.index != 0) namesNumbers_ = true;
  const auto& added = response.commands;
  const bool namesSession = added && !added->sessionId.empty();
  if (namesSession && added->sessionId != batch.sessionId) return false;
  // Number 0 is not written.
  return response.index == batch.sequenceIndex || (response.index == 0 && !(namesSession && namesNumbers_));
}

void PlayerSync::addToSnapshot(const ServerCommandQueue& commands, std::vector<JsonObject>& confirmed) {
  confirmed.push_back(commands.toJson());
  if (!game_.replayOntoSnapshot({confirmed.back()}) && !GameServerState::disableServer) needPlayerSync = true;
}

void PlayerSync::runServerCommands(ServerCommandQueue& commands) {
  const auto all = commands.commands();
  for (const std::shared_ptr<ServerCommand>& command : all) {
    try {
      if (command) game_.processGameCommand(*command);
    } catch (...) {
      Log::currentException("running a command of the server");
      needPlayerSync = true;
    }
  }
}

// The server runs what is still unsent after its answer. So the goals that came with that count what the
// player has done since.
void PlayerSync::letGoalsCatchUp() {
  std::vector<QuestPtr>& quests = game_.activePlayer->activeQuests;
  std::set<std::int32_t> doneBefore;
  for (const QuestPtr& quest : quests) {
    if (quest->IsDone()) doneBefore.insert(quest->getDatabaseID());
  }
  quests = game_.expectedPlayer()->activeQuests;
  QuestManager& manager = QuestManager::Instance();
  for (const QuestPtr& quest : std::vector(quests)) {
    if (quest->IsDone() && !doneBefore.contains(quest->getDatabaseID())) manager.QuestUpdate(quest, nullptr);
  }
  manager.DailyQuestsUpdated();
}

void PlayerSync::confirm(const ServerCommandQueue& batch) {
  game_.currentSequenceIndex = batch.sequenceIndex;
  for (const auto& player : {game_.lastSaveSnapshot, game_.activePlayer}) {
    player->info.loadedSessionIndex = batch.sessionIndex;
    player->info.loadedSequenceIndex = batch.sequenceIndex;
  }
  if (game_.couponList && game_.outstandingCommands() == 0) game_.couponList->forgetFormer();
}

// --- the server's player

void PlayerSync::handleCommandsRejected() {
  const bool isNews = !std::exchange(isRefused_, true);  // an answer can come twice
  if (isNews && game_.lastSavedQueue) game_.automatics->noteRefusal(*game_.lastSavedQueue);
  forcePlayerSync();
}

void PlayerSync::forcePlayerSync() {
  needPlayerSync = true;
  checkPlayerSync();
}

// Asking for the session is what starts the login after the game has started.
void PlayerSync::checkPlayerSync() {
  const bool mayAsk = game_.session->checkAuthSession();
  if (mayAsk && (needPlayerSync || !game_.activePlayer)) realPlayerSync();
}

void PlayerSync::realPlayerSync() {
  if (GameServerState::disableServer) {
    needPlayerSync = false;
    const bool isPlaying = game_.activePlayer != nullptr;
    replacePlayer([this] { game_.saves->loadStateFile(); });
    if (isPlaying) WorldPort::current().SyncPlayerState();
    return;
  }
  // The first request goes at once; a server that cannot answer gets the usual pause.
  const bool mayAsk = !isAsked_ || game_.connectionStatus->timeToRepeat(game_.internalNowCalanderTime());
  if (game_.sender->isBusy() || !mayAsk) return;
  isAsked_ = true;
  StateSync state;
  if (game_.lastSaveSnapshot) {
    state.md5 = md5(game_.expectedServerState().ToString());
    state.sessionIndex = game_.lastSaveSnapshot->info.loadedSessionIndex;
    state.sequenceIndex = game_.lastSaveSnapshot->info.loadedSequenceIndex;
  }
  game_.sender->sendCommandRequest(GameServerState::REQUEST_PLAYER_SYNC, state.toJson());
}

// What only asks the server, or happens without the player, nobody misses.
bool PlayerSync::isSetBackBy(const PlayerState& player) const {
  const auto hasDeeds = [](const std::shared_ptr<ServerCommandQueue>& batch) {
    return batch && std::ranges::any_of(batch->commands(), [](const auto& command) {
             return command && !dynamic_cast<const ServerRequestCommand*>(command.get()) &&
                    !AutomaticCommands::isAutomatic(*command);
           });
  };
  const auto& sent = game_.lastSavedQueue;
  const bool isSentDone = isAccepted_ || (sent && player.info.loadedSessionIndex == sent->sessionIndex &&
                                          player.info.loadedSequenceIndex >= sent->sequenceIndex);
  return isRefused_ || (!isSentDone && hasDeeds(sent)) || hasDeeds(game_.currentQueue);
}

bool PlayerSync::isForgottenBy(const PlayerState& player) const {
  if (isAccepted_) return false;  // it replaces somebody whom it knows
  const PlayerInfo& confirmed = game_.lastSaveSnapshot->info;
  return player.info.userId != confirmed.userId || confirmed.lastBatch.isAfter(player.info.lastBatch);
}

void PlayerSync::internalHandleSyncState(std::shared_ptr<PlayerState> player) {
  const bool isNewcomer = !game_.lastSaveSnapshot || game_.lastSaveSnapshot->info.userId.empty();
  const bool isSetBack = player && !isNewcomer && isSetBackBy(*player);
  const bool isForgotten = player && !isNewcomer && isForgottenBy(*player);
  if (player) replacePlayer([&] { game_.resetPlayerState(player); });  // throws when nobody could play them
  needPlayerSync = isAsked_ = isRefused_ = false;
  if (!player) return;
  // It has done what the server knows of this session, perhaps also a batch whose answer was lost.
  if (player->info.loadedSessionIndex == game_.currentSessionIndex) {
    game_.currentSequenceIndex = player->info.loadedSequenceIndex;
  }
  const char* news = isSetBack ? "NOTIFICATION_SET_BACK" : nullptr;
  if (isForgotten) {
    const bool isKept = game_.saves->keepCopyAside();
    news = isKept ? "NOTIFICATION_FORGOTTEN" : "NOTIFICATION_FORGOTTEN_WITHOUT_COPY";
  }
  game_.saves->recordPlayer();
  WorldPort::current().SyncPlayerState();
  if (news) InterfacePort::current().DisplayNotification(news);
}

void PlayerSync::internalRevertToSavedSnapshot() {
  replacePlayer([this] { game_.resetPlayerState(game_.lastSaveSnapshot); });
  game_.saves->recordState();
}

void PlayerSync::replacePlayer(const std::function<void()>& replace) {
  const auto friendShown = game_.isVisiting() ? game_.uiPlayer : nullptr;
  replace();
  if (friendShown) game_.uiPlayer = friendShown;
}

}  // namespace quav
