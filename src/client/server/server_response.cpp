#include "client/server/server_response.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "client/saves/save_files.h"
#include "client/server/command_sender.h"
#include "client/server/connection_status.h"
#include "client/server/player_sync.h"
#include "client/server/server_session.h"
#include "json/json_reader.h"
#include "localization/localization_manager.h"
#include "model/player/coupon_list.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/replies/server_replies.h"
#include "model/rules/replies/vyk_server_master_text.h"
#include "model/rules/schedules/schedules.h"

namespace quav {
namespace {

// Rewards of the advertising walls come as mail, which both players of the client get.
void handleTapjoyRewardResponse(GameServerState& game, const ResponseTapjoyRewards& response) {
  if (!game.activePlayer) return;
  Mailbox& mailbox = *game.activePlayer->mailbox;
  auto& confirmed = game.lastSaveSnapshot->mailbox;
  if (!confirmed) confirmed = std::make_shared<Mailbox>();
  if (response.mailbox) {
    const std::int64_t last = mailbox.lastCheckedAutoCollect.getLong();
    for (const auto& [id, mail] : response.mailbox->mail()) {
      if (mailbox.containsMailWithID(id) || mail.startTime <= last) continue;
      const ServerTime start(std::max(mail.startTime, mailbox.lastCheckedAutoCollect.getLong()));
      for (Mailbox* one : {&mailbox, confirmed.get()}) {
        one->addMail(mail);
        one->lastCheckedAutoCollect = start;
      }
    }
    game.saves->recordPlayer();
  }
  const auto rewards = std::make_shared<Mailbox>();
  for (const auto& [id, mail] : mailbox.mail()) {
    const bool isReward =
        mail.senderId == "tapjoy" || mail.senderId == "adcolony" || mail.senderId == "supersonic";
    if (isReward && !mail.collected) rewards->addMail(mail);
  }
  InterfacePort::current().showOfferWallRewards(rewards);
}

void handleScheduleData(const ResponseScheduleData& response) {
  const auto schedules = Schedules::Instance();
  if (!schedules || Value(response.scheduleInstances).isNull()) return;
  schedules->Init(ServerTime(response.nextScheduledRefresh), ServerTime(response.lastUpdated),
                  response.scheduleInstances);
}

// The same object as the kind that its number says.
template <class Kind>
const Kind* as(const ResponseData& response) {
  return response.responseType() == Kind::responseCode ? &static_cast<const Kind&>(response) : nullptr;
}

void handle(GameServerState& game, const ResponseData& response) {
  if (const auto* error = as<ResponseError>(response)) {
    game.session->handleError(*error);
  } else if (as<ResponseRequireAuth>(response)) {
    game.session->handleRequireAuth();
  } else if (const auto* login = as<ResponseLoginSuccessful>(response)) {
    game.session->handleLoginSuccessful(*login);
  } else if (const auto* player = as<ResponsePlayerState>(response)) {
    if (Value(player->stateData).isNull()) return;
    game.playerSync->internalHandleSyncState(
        std::make_shared<PlayerState>(game.getClientVersion(), player->stateData));
  } else if (const auto* accepted = as<ResponseCommandsAccepted>(response)) {
    game.playerSync->handleCommandsAccepted(*accepted);
  } else if (as<ResponseCommandsRejected>(response)) {
    game.playerSync->handleCommandsRejected();
  } else if (const auto* clock = as<ResponseClock>(response)) {
    if (!ServerTime(clock->time).isValid()) return;
    game.internalupdateServerSync(ServerTime(clock->time));
    // Commands that wait must not wait for a time that was wrong.
    const ServerTime now = game.internalNowServerTime();
    if (game.sender->lastCommandTime.isAfter(now)) game.sender->lastCommandTime = now;
  } else if (const auto* mail = as<ResponseMailNew>(response)) {
    if (mail->amountNew > 0) game.mailboxUIUpdated();
  } else if (const auto* rewards = as<ResponseTapjoyRewards>(response)) {
    handleTapjoyRewardResponse(game, *rewards);
  } else if (const auto* content = as<ResponseDLCSync>(response)) {
    game.dlcAvailability = std::make_shared<ResponseDLCSync>(*content);
    game.OnNewDLC(*content);
  } else if (const auto* coupons = as<ResponseCouponData>(response)) {
    if (!coupons->couponList) return;
    if (game.couponList) coupons->couponList->succeed(*game.couponList);
    game.couponList = coupons->couponList;
    game.saves->setDirtySnapshot();  // commands that run again need the offers they were given with
    game.TokenDataUpdated();         // sales begin and end with them
  } else if (const auto* texts = as<ResponseMTFData>(response)) {
    if (texts->mtf) setMTF(game, texts->mtf);
  } else if (const auto* schedules = as<ResponseScheduleData>(response)) {
    handleScheduleData(*schedules);
  }
}

}  // namespace

void handleServerResponse(GameServerState& game, const std::string& text) {
  if (!text.starts_with('[')) return;
  bool isGood = true;
  try {
    const JsonArray answers = JsonReader(text).readArray();
    for (const Value& answer : answers.elements()) {
      // After an account was deleted or refused there is no player left for the rest.
      if (GameServerState::isGameResetting()) return;
      try {
        const auto response = createResponse(JsonObject(answer));
        if (!response) continue;
        if (response->responseType() == ResponseError::responseCode) isGood = false;
        handle(game, *response);
      } catch (const std::exception&) {
        Log::currentException("an answer of the server");
        isGood = false;
      }
    }
  } catch (const Error&) {
    Log::currentException("the server's answers");
    return;
  }
  if (isGood) game.connectionStatus->packetReceived(game.internalNowCalanderTime());
  game.saves->saveState();
}

void setMTF(GameServerState& game, std::shared_ptr<VykServerMasterText> texts) {
  const auto source = std::make_shared<MTFSourceString>();
  for (const auto& [code, entries] : texts->languages) {
    MTFSourceStringLanguage& language =
        source->data.emplace_back(MTFLocalizationManager::GetLanguage(std::string_view(code)));
    for (const auto& [key, text] : entries) language.Add(key, text);
  }
  MTFLocalizationGlobal::Manager().Load("server_mtf", {source}, true);
  game.serverMTF = std::move(texts);
}

}  // namespace quav
