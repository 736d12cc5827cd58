#include "tools/practice_server/practice_server.h"

#include <algorithm>
#include <random>

#include "base/enum_names.h"
#include "base/log.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "client/neighbours/made_up_answers.h"
#include "client/neighbours/made_up_rifts.h"
#include "client/neighbours/neighbours.h"
#include "engine/assets/files.h"
#include "engine/assets/hash128.h"
#include "json/json_reader.h"
#include "model/game/player_scope.h"
#include "model/game/server_command.h"
#include "model/game/server_command_queue.h"
#include "model/player/coupon_list.h"
#include "model/player/friend.h"
#include "model/player/player_state.h"
#include "model/player/repair/save_repair.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/new_player.h"
#include "model/rules/replies/auth_request.h"
#include "model/rules/replies/state_sync.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

GameServerState& game() { return GameServerState::Instance(); }

// Nobody plays here, so no frame moves the time on.
void updateTime() { game().updateFrameTime(game().internalNowCalanderTime()); }

std::string randomText() {
  std::random_device random;
  return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

std::string_view textOf(const std::vector<std::byte>& bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

template <class Kind>
std::shared_ptr<Kind> add(ResponseList& answers) {
  const auto made = std::make_shared<Kind>();
  answers.push_back(made);
  return made;
}

void addError(ResponseList& answers, AuthError error, const std::string& message) {
  const auto made = add<ResponseError>(answers);
  made->errorId = static_cast<std::int32_t>(error);
  made->message = message;
}

// The rules hold that the client had when its player gave the commands.
class VersionScope {
 public:
  VersionScope(int client, int staticData)
      : client_(std::exchange(game().clientVersion, client)),
        staticData_(std::exchange(game().staticDataVersion, staticData)) {}
  VersionScope(const VersionScope&) = delete;
  ~VersionScope() {
    game().clientVersion = client_;
    game().staticDataVersion = staticData_;
  }

 private:
  int client_, staticData_;
};

std::shared_ptr<PlayerState> newPlayer() {
  const auto player = std::make_shared<PlayerState>();
  setupServerStateForNewPlayer(player);
  giveUpgradeOrders(player);
  player->info.userId = randomText();
  player->info.friendCode = toUpper(player->info.userId.substr(0, 8));  // as players type it
  player->addFriend(friendOf(neighbours().front()));
  player->info.dateCreated = game().internalNowCalanderTime();
  return player->deepCopy();
}

// The client has done the same with its own, and all that is drawn later hangs on it.
void bringUpToDate(const std::shared_ptr<PlayerState>& player, const AuthRequest& request) {
  const PlayerInfo& info = player->info;
  if (info.clientVersion == request.clientVersion && info.staticDataVersion == request.staticDataVersion)
    return;
  updateStaticDataVersion(player, game().internalNowCalanderTime(), request.clientVersion,
                          request.staticDataVersion);
  player->info.clientVersion = request.clientVersion;
  player->info.staticDataVersion = request.staticDataVersion;
}

}  // namespace

// --- accounts

void PracticeServer::Account::Confirmed::jsonKeys(JsonKeys& json) {
  json.key("session", session);
  json.key("sequence", sequence);
  json.key("batches", batches);
}

void PracticeServer::Account::jsonKeys(JsonKeys& json) {
  if (json.reading()) {
    player =
        std::make_shared<PlayerState>(game().getClientVersion(), json.reading()->getJsonObject("player"));
    for (const JsonObject& one : json.reading()->getJsonArray("friends").objects()) {
      player->addFriend(std::make_shared<Friend>(one));
    }
  } else {
    JsonArrayBuilder friends;
    for (const auto& [userId, one] : player->friendMap) friends.add(one->toJson());
    json.writing()->add("player", player->toJson()).add("friends", friends);
  }
  json.key("sessionId", sessionId);
  json.key("sessionIndex", sessionIndex);
  json.key("sequenceIndex", sequenceIndex);
  json.key("clientVersion", clientVersion);
  json.key("staticDataVersion", staticDataVersion);
  json.key("batches", batches);
  json.key("lastBatchSession", lastBatchSession, 0);
  json.key("added", added);
  if (json.reading()) {
    rewards = Mailbox(0, json.reading()->getJsonObject("rewards"));
  } else {
    json.writing()->add("rewards", rewards.toJson());
  }
  json.key("confirmed", confirmed);
}

// The token comes from outside, and names a file only by its hash.
std::filesystem::path PracticeServer::fileOf(const std::string& token) const {
  return folder_ / (Hash128::of(token).text() + ".json");
}

PracticeServer::Account& PracticeServer::account(const std::string& token) {
  const auto known = accounts_.find(token);
  if (known != accounts_.end()) return known->second;
  Account account;
  if (std::filesystem::exists(fileOf(token))) {
    readRecord(account, 0, JsonReader(std::string(textOf(readFile(fileOf(token))))).readObject());
  } else {
    account.player = newPlayer();
    account.added = JsonObjectBuilder().build();
  }
  return accounts_[token] = std::move(account);
}

void PracticeServer::save(const std::string& token) {
  const std::string text = recordBuilder(account(token)).build().ToString();
  writeFile(fileOf(token), std::as_bytes(std::span(text)));
}

void PracticeServer::keepLetter(std::string_view letter) const {
  const auto letters = folder_ / "letters";
  std::filesystem::create_directories(letters);
  writeFile(letters / (randomText() + ".json"), std::as_bytes(std::span(letter)));
}

// --- sessions

PracticeServer::Answer PracticeServer::answerAuth(const std::string& token, const std::string& text) {
  updateTime();
  ResponseList answers;
  Account& player = account(token);
  const AuthRequest request(JsonReader(text).readObject());
  if (request.requestId == AuthRequest::CHECK_DLC) {
    const auto content = add<ResponseDLCSync>(answers);
    content->versionId = game().getStaticDataVersion() + newerContent_;
    content->minVersion = 1;
  } else if (request.requestId == AuthRequest::AUTH_LOGIN) {
    login(player, request, answers);
  } else {
    addError(answers, AuthError::DISPLAY_ERROR_MESSAGE, "The practice server cannot do that.");
  }
  save(token);
  return deliver(answers);
}

void PracticeServer::login(Account& account, const AuthRequest& request, ResponseList& answers) {
  // What waits at the client was done under the versions that it had then.
  account.clientVersion =
      request.previousClientVersion > 0 ? request.previousClientVersion : request.clientVersion;
  account.staticDataVersion =
      request.previousStaticDataVersion > 0 ? request.previousStaticDataVersion : request.staticDataVersion;

  if (request.previousClientVersion <= 0 && request.previousStaticDataVersion <= 0)
    bringUpToDate(account.player, request);

  const auto last = std::ranges::find_if(account.confirmed, [&](const Account::Confirmed& one) {
    return one.session == request.previousSession && one.sequence == request.previousSequence;
  });
  const bool isSamePlayer = request.userId == account.player->info.userId;
  const std::int32_t done = isSamePlayer && last != account.confirmed.end() ? last->batches : -1;
  // The client has not heard that its last batch was accepted. It will ask for that answer as number 0.
  // Unless it came from another device.
  const bool isUnheard = done >= 0 && done == account.batches - 1 &&
                         request.previousSessionAttemptedQueues > 0 &&
                         (last->session == account.lastBatchSession || last->sequence < 0);

  // Here an account is called like its device.
  std::string& name = account.player->info.userGameId;
  if (name.empty() && request.device) name = request.device->vykDeviceId;

  account.player->latestPaper = {};  // no save has it, so the client may ask for the next one at once
  account.sessionId = randomText();
  account.sequenceIndex = 0;
  ++account.sessionIndex;
  account.player->info.loadedSessionIndex = account.sessionIndex;
  account.player->info.loadedSequenceIndex = 0;
  if (isUnheard) confirm(account, -1, account.batches - 1);
  confirm(account, 0, account.batches);

  add<ResponseClock>(answers)->time = game().internalNowCalanderTime().getLong();
  const auto session = add<ResponseLoginSuccessful>(answers);
  session->sessionId = account.sessionId;
  session->sessionIndex = account.sessionIndex;
  session->prevSessionIndex = request.previousSession;
  session->prevSequenceIndex = request.previousSequence + (isUnheard ? 1 : 0);
  session->dateCreated = account.player->info.dateCreated.getLong();
  if (done != account.batches && !isUnheard) session->playerSync = account.player->toJson();

  const ServerTime now = game().internalNowCalanderTime();
  announceRifts(now);
  *add<ResponseScheduleData>(answers) = makeRiftSchedules(now);
}

void PracticeServer::confirm(Account& account, std::int32_t sequence, std::int32_t batches) {
  std::erase_if(account.confirmed, [&](const auto& one) { return one.batches < account.batches - 1; });
  account.confirmed.push_back({account.sessionIndex, sequence, batches});
}

// --- commands

PracticeServer::Answer PracticeServer::answerGame(const std::string& token, const std::string& text) {
  updateTime();
  ResponseList answers;
  Account& player = account(token);
  if (isNext(Mischief::forget)) player.sessionId.clear();
  const JsonArray requests = JsonReader(text).readArray();
  for (const JsonObject& request : requests.objects()) {
    const std::string name = request.getString(GameServerState::REQUEST_KEY).value_or("");
    if (player.sessionId.empty()) {
      add<ResponseRequireAuth>(answers);
    } else if (name == GameServerState::REQUEST_SUBMIT_COMMANDS) {
      submit(player, request.getJsonObject(GameServerState::REQUEST_DATA_KEY), answers);
    } else if (name == GameServerState::REQUEST_PLAYER_SYNC) {
      player.player->latestPaper = {};  // as the client's now is
      add<ResponsePlayerState>(answers)->stateData = player.player->toJson();
      // Another device may have signed in since, whose session this one must not take for its own.
      const StateSync known(request.getJsonObject(GameServerState::REQUEST_DATA_KEY));
      if (known.sessionIndex != player.sessionIndex) add<ResponseRequireAuth>(answers);
    }
  }
  surprise(answers);
  save(token);
  return deliver(answers);
}

void PracticeServer::submit(Account& account, const JsonObject& batch, ResponseList& answers) {
  const std::int32_t sequence = batch.getInt("seq");
  if (batch.getString("session") != account.sessionId) {
    add<ResponseRequireAuth>(answers);
    return;
  }
  const bool isHeardBefore = sequence == 0 || sequence == account.sequenceIndex;
  announceRifts(game().internalNowCalanderTime());  // also when it has started since the login
  try {
    if (!isHeardBefore) {
      if (sequence != account.sequenceIndex + 1) throw ArgumentError("this is not the next batch");
      if (isNext(Mischief::reject)) throw ArgumentError("the server is in a bad mood");
      run(account, batch);
      account.sequenceIndex = sequence;
      ++account.batches;
      account.lastBatchSession = account.sessionIndex;
      confirm(account, sequence, account.batches);
      account.player->info.loadedSequenceIndex = sequence;
      account.rewards = {};
      if (isNext(Mischief::mail)) reward(account);
    }
    const auto accepted = add<ResponseCommandsAccepted>(answers);
    accepted->index = sequence;
    if (account.added.containsKey("commands")) {
      accepted->commands = std::make_shared<ServerCommandQueue>(account.added);
      accepted->commands->sessionId = account.sessionId;
      accepted->commands->sessionIndex = account.sessionIndex;
    }
    if (account.rewards.numMail() > 0) {
      add<ResponseTapjoyRewards>(answers)->mailbox = std::make_shared<Mailbox>(account.rewards);
    }
  } catch (const std::exception& failure) {
    Log::warning("batch {} is rejected: {}", sequence, failure.what());
    add<ResponseCommandsRejected>(answers)->message = failure.what();
  }
}

// All of it or nothing: when it throws, the player is as before.
void PracticeServer::run(Account& account, const JsonObject& batch) {
  const auto before = account.player->deepCopy();
  try {
    const VersionScope versions(account.clientVersion, account.staticDataVersion);
    ServerCommandQueue queue(batch);
    const ReplayScope scope(account.player);
    game().uiPlayer = account.player;  // who is at home
    const auto commands = queue.commands();
    for (const std::shared_ptr<ServerCommand>& command : commands) {
      if (!command) throw NotFoundError("nobody knows one of its commands");
      const ValidationCode code = command->valid(*account.player);
      if (code != ValidationCode::SUCCESS) {
        throw ArgumentError(fmt::format("{}: {}", command->commandName(), nameOf(code)));
      }
      game().processGameCommand(*command);
    }
    account.added = answerTo(queue, *account.player)->toJson();
    ServerCommandQueue added(account.added);
    game().processCommandQueue(added);
  } catch (...) {
    account.player = before;
    throw;
  }
}

// --- mischief

bool PracticeServer::isNext(Mischief how) {
  if (mischief_.empty() || mischief_.front() != how) return false;
  mischief_.pop_front();
  return true;
}

void PracticeServer::surprise(ResponseList& answers) {
  if (isNext(Mischief::catalogue)) {
    ++newerContent_;
    add<ResponseDLCSync>(answers)->versionId = game().getStaticDataVersion() + newerContent_;
  }
  if (isNext(Mischief::coupons)) {
    const JsonObject coupons = game().couponList ? game().couponList->toJson() : CouponList().toJson();
    game().couponList = std::make_shared<CouponList>(0, coupons);
    ++game().couponList->couponsVersionId;
    add<ResponseCouponData>(answers)->couponList = game().couponList;
  }
}

// As advertisers do, by mail.
void PracticeServer::reward(Account& account) {
  Mail mail;
  mail.id = randomText();
  mail.senderId = "tapjoy";
  mail.startTime = std::max(game().internalNowCalanderTime().getLong(),
                            account.player->mailbox->lastCheckedAutoCollect.getLong() + 1);
  Attachment& coins = mail.entities["reward"];
  coins.dbId = CoinsID();
  coins.amount = 10;
  account.player->mailbox->addMail(mail);
  account.player->mailbox->lastCheckedAutoCollect = ServerTime(mail.startTime);
  account.rewards.addMail(mail);
}

PracticeServer::Answer PracticeServer::deliver(const ResponseList& answers) {
  if (isNext(Mischief::twice)) {
    ResponseList both = answers;
    both.insert(both.end(), answers.begin(), answers.end());
    return {writeResponses(both).toString().value()};
  }
  const std::string text = writeResponses(answers).toString().value();
  if (isNext(Mischief::cut)) return {text.substr(0, text.size() / 2)};
  return {text, isNext(Mischief::hang)};
}

}  // namespace quav
