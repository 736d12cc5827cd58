#include "client/server/server_session.h"

#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "client/saves/save_files.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_addresses.h"
#include "client/server/server_response.h"
#include "engine/engine.h"
#include "engine/platform/device.h"
#include "engine/platform/platform.h"
#include "localization/localization_manager.h"
#include "model/game/server_command_queue.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/coupons.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/schedules/schedules.h"

namespace quav {
namespace {

constexpr int failuresBeforeNotice = 3;

AuthDevice thisDevice() {
  const Device& device = Engine::current().platform().device();
  return {device.id, device.type, {{"advertising_id", device.advertisingId}}};
}

}  // namespace

std::string ServerSession::userGameID() const {
  return loginInformation.userGameId.empty() ? STATIC_USER_ID : loginInformation.userGameId;
}

ServerSession::Versions ServerSession::currentVersions() const {
  return {game_.getClientVersion(), game_.getStaticDataVersion(), game_.getClientHash()};
}

// --- asking

bool ServerSession::checkAuthSession() {
  if (GameServerState::disableServer) return true;
  if (HasLoginInformation() && !isOpen_) makeAuthSession();
  return isOpen_;
}

AuthRequest ServerSession::createAuthRequest(std::int32_t requestId) const {
  const Versions now = currentVersions();
  AuthRequest request;
  request.requestId = requestId;
  request.device = thisDevice();
  request.clientVersion = now.client;
  request.staticDataVersion = now.staticData;
  request.clientHash = now.clientHash;
  request.language = MTFLocalizationGlobal::Manager().CurrentLanguageString();
  if (loadedVersions && loadedVersions->client != now.client) {
    request.previousClientVersion = loadedVersions->client;
    request.previousClientHash = loadedVersions->clientHash;
  }
  if (loadedVersions && loadedVersions->staticData != now.staticData) {
    request.previousStaticDataVersion = loadedVersions->staticData;
  }
  return request;
}

void ServerSession::askServerAboutDLC() {
  if (game_.dlcAvailability) return;
  if (GameServerState::disableServer) {
    game_.dlcAvailability = std::make_shared<ResponseDLCSync>();
    game_.OnNewDLC(*game_.dlcAvailability);
  } else {
    sendActualAuthRequest(createAuthRequest(AuthRequest::CHECK_DLC));
  }
}

void ServerSession::makeAuthSession(bool isAdministrator) {
  AuthRequest request =
      createAuthRequest(isAdministrator ? AuthRequest::ADMIN_LOGIN : AuthRequest::AUTH_LOGIN);
  if (game_.activePlayer) request.userId = game_.activePlayer->info.userId;
  if (isAdministrator) return sendActualAuthRequest(request);
  if (game_.lastSaveSnapshot) {
    request.previousSession = game_.lastSaveSnapshot->info.loadedSessionIndex;
    request.previousSequence = game_.lastSaveSnapshot->info.loadedSequenceIndex;
  }
  request.previousSessionAttemptedQueues = game_.lastSavedQueue ? 1 : 0;
  request.couponVersionId = getCouponsVersionId();
  request.mtfTimestamp = game_.getMTFTimestamp();
  if (const auto schedules = Schedules::Instance()) {
    request.scheduleRefreshTimestamp = schedules->nextScheduleRefresh.getLong();
    request.lastScheduleUpdatedTimestamp = schedules->lastScheduleUpdated.getLong();
  }
  request.kick = kickValue_;
  sendActualAuthRequest(request);
  game_.connectionStatus->loginAttempted();
}

void ServerSession::LoadPreset(const std::string& presetName) {
  if (!checkAuthSession()) return;
  AuthRequest request = createAuthRequest(AuthRequest::CREATE_ACCOUNT_FROM_PRESET);
  request.userId = game_.activePlayer->info.userId;
  sendActualAuthRequest(request, {{"preset", presetName}});
}

void ServerSession::sendActualAuthRequest(const AuthRequest& request, const HttpHeaders& moreFields) {
  ConnectionStatus& connection = *game_.connectionStatus;
  const ServerTime now = game_.internalNowCalanderTime();
  if (GameServerState::disableServer || !HasLoginInformation() || isAsking()) return;
  const bool isRepeated = request.requestId == asked_;
  if (!(isRepeated ? connection.timeToRepeat(now) : connection.timeToSend(now))) return;
  asked_ = request.requestId;
  connection.packetSent(now);
  const std::string body = request.toJson().ToString();
  HttpHeaders fields{{"data", body}};
  fields.insert(fields.end(), moreFields.begin(), moreFields.end());
  channel_.send(AuthAddress(), loginInformation.token, fields,
                [this](const HttpAnswer& answer) { onAuthResponse(answer); });
  game_.SendMetricEvent("auth_request", {{"request", std::to_string(request.requestId)}, {"body", body}});
}

// --- answers

// The page of a café's network comes with status 200 too. Only what gets the game on ends the failures.
void ServerSession::onAuthResponse(const HttpAnswer& answer) {
  kickValue_ = 0;
  const std::string status = std::to_string(answer.status), attempts = std::to_string(failures_++);
  if (answer.isSuccess()) {
    game_.SendMetricEvent("auth_request_success", {{"status", status}});
    handleServerResponse(game_, answer.body);
    if (isOpen_ || (asked_ == AuthRequest::CHECK_DLC && game_.dlcAvailability)) failures_ = 0;
  } else {
    game_.SendMetricEvent("auth_request_fail", {{"status", status}, {"attempts", attempts}});
  }
  if (failures_ < failuresBeforeNotice) return;
  pauseFor("SERVER_UNABLE_TO_PROCESS_AUTH", [this] {
    failures_ = 0;
    game_.connectionStatus->retryCount = 0;
  });
}

void ServerSession::handleLoginSuccessful(const ResponseLoginSuccessful& response) {
  if (isOpen_ && response.sessionId == game_.currentSessionId) return;  // the same answer twice
  adoptSession(response);
  isOpen_ = true;
  asked_ = 0;
  game_.connectionStatus->loginSuccessful(game_.internalNowCalanderTime());
  if (response.sessionIndex == 1) {
    game_.SendMetricEvent(
        "user_first_play",
        {{"level", "1"}, {"active_time", "0"}, {"date_created", std::to_string(response.dateCreated)}});
  }
  game_.sender->combinedCommandAttribute = game_.getDefaultAttributes();
  game_.saves->recordState();
  if (game_.activePlayer) {
    game_.local->sessions.tellMilestones(response.sessionIndex, game_.activePlayer->info.dateCreated,
                                         game_.getTime());
  }
  game_.saves->setDirtySessionData();
}

void ServerSession::adoptSession(const ResponseLoginSuccessful& response) {
  if (!Value(response.playerSync).isNull()) {
    game_.playerSync->internalHandleSyncState(
        std::make_shared<PlayerState>(game_.getClientVersion(), response.playerSync));
  }
  game_.currentSessionId = response.sessionId;
  game_.currentSessionIndex = response.sessionIndex;
  game_.currentSequenceIndex = 0;
  if (!game_.lastSaveSnapshot) return;
  // The server has had the batch that waits here, and only its answer was lost. As number 0 it is answered
  // again, but not run again.
  PlayerInfo& confirmed = game_.lastSaveSnapshot->info;
  if (game_.lastSavedQueue && response.prevSequenceIndex > confirmed.loadedSequenceIndex) {
    game_.currentSequenceIndex = -1;
  }
  for (PlayerInfo* info : {&confirmed, &game_.activePlayer->info}) {
    info->loadedSessionIndex = game_.currentSessionIndex;
    info->loadedSequenceIndex = game_.currentSequenceIndex;
  }
}

void ServerSession::handleRequireAuth() {
  failures_ = 0;
  loginInformation = {};
  isOpen_ = false;
  LoginPort::current().silentLogin();
}

// --- refusals

ServerSession::Pause ServerSession::pauseBackend() {
  Pause held = pause_.lock();
  if (!held) pause_ = held = std::make_shared<char>();
  return held;
}

void ServerSession::pauseFor(const std::string& text, std::function<void()> dismissed) {
  const auto goOn = [game = Ref(&game_), held = std::make_shared<Pause>(pauseBackend()),
                     dismissed = std::move(dismissed)] {
    held->reset();
    if (game && dismissed) dismissed();  // unless a reset came first
  };
  if (!InterfacePort::current().DisplayNotification(text, goOn)) goOn();
}

void ServerSession::handleError(const ResponseError& error) {
  failures_ = 0;
  const auto reset = [this] { game_.resetState(); };
  switch (static_cast<AuthError>(error.errorId)) {
    case AuthError::ACCOUNT_NOT_FOUND:
      return game_.kickUser("GAME_SERVER_LOGIN_FAILED");
    case AuthError::INVALID_CLIENT_VERSION:
      return pauseFor("NOTIFICATION_INVALID_CLIENT_VERSION", [this] {
        untilTheEnd_ = pauseBackend();
        InterfacePort::current().openStorePage();
      });
    case AuthError::ACCOUNT_CREATED_BUT_AVAILABLE_YET:
      return;
    case AuthError::ACCOUNT_LOGGED_ON_OTHER_DEVICE:
      InterfacePort::current().askToKickOtherDevice(
          [game = Ref(&game_), held = std::make_shared<Pause>(pauseBackend())](bool kick) {
            held->reset();
            if (!game) return;
            game->session->kickValue_ = kick ? -1 : 0;
            game->session->close();  // the next login takes it along
            game->connectionStatus->retryCount = 0;
          });
      return;
    case AuthError::INCOMPATIBLE_VERSION:
      game_.visitUpdate(false);
      return pauseFor(error.message);
    case AuthError::DISPLAY_ERROR_MESSAGE:
      return pauseFor(error.message);
    case AuthError::ACCOUNT_DELETE:
      LoginPort::current().ClearSaveData();
      game_.saves->clearState();
      return game_.kickUser("GAME_SERVER_ACCOUNT_DELETED");
    case AuthError::INVALID_DLC_VERSION:
      return pauseFor("INVALID_DLC_VERSION", reset);
    default:
      return pauseFor(error.message, reset);
  }
}

}  // namespace quav
