#include "model/game/server_command.h"

#include "base/numbers.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/coupons.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/roles.h"

namespace quav {

const CommandAttributes& ServerCommand::getAttributes() const {
  return GameServerStateBase::Instance().getDefaultAttributes();
}

void ServerCommand::jsonKeys(JsonKeys& json) {
  if (json.writing()) {
    json.writing()->add("command", commandType());
    json.key("when", when);
    if (offerId >= 1) json.key("offer", offerId);
    if (playerLevelAfter != 0) {
      json.key("playerLevelAfter", playerLevelAfter);
      json.writing()->add("playerXpAfter", cut32(playerXpAfter));
    }
    if (rngAfter) json.key("playerRNGAfter", *rngAfter);
  } else {
    json.key("when", when);
    json.key("offer", offerId, 0);
    json.key("playerLevelAfter", playerLevelAfter, 0);
    json.key("playerXpAfter", playerXpAfter, 0);
    if (json.reading()->containsKey("playerRNGAfter")) json.key("playerRNGAfter", rngAfter.emplace());
  }
  kindKeys(json);
  ownKeys(json);
}

ValidationCode ServerCommand::valid(PlayerState& player) {
  validated = true;
  const ValidationCode code = checkValidity(player);
  if (code != ValidationCode::SUCCESS) return code;
  return offer().applies(*this, tuning().offerGraceSeconds) ? ValidationCode::SUCCESS
                                                            : ValidationCode::INVALID_OFFER;
}

const Offer& ServerCommand::offer() const {
  const std::int32_t id = std::max(offerId, 0);
  return executed ? getGivenCoupon(id) : getCoupon(id);
}
void ServerCommand::setOffer(const Offer& offer) { offerId = offer.getDatabaseID(); }

void ServerCommand::triggerEvent(PlayerState& player, const QuestEventBatch& events) const {
  GameServerStateBase::Instance().getQuestManager().triggerEvent(player, when, events);
}

// --- commands about something

void ServerEntityCommand::kindKeys(JsonKeys& json) { json.key("entity", instanceId); }

std::vector<std::int32_t> ServerEntityCommand::getTargetEntityIDs() const {
  const WorldEntityPtr entity = findItemInstance(instanceId);
  return {entity ? entity->staticData.Id() : 0};
}

void ServerEntityCommandPair::kindKeys(JsonKeys& json) {
  ServerEntityCommand::kindKeys(json);
  json.key("ent1", ent1);
  json.key("ent2", ent2);
}

void ServerLocationCommand::kindKeys(JsonKeys& json) {
  json.key("island", islandId, -1);
  json.key("grid", gridId);
  json.key("x", x);
  json.key("y", y);
}

}  // namespace quav
