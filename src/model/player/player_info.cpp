#include "model/player/player_info.h"

#include "base/containers.h"
#include "json/json_reader.h"
#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

constexpr const char* sessionDeviceName = "session_device";
constexpr const char* currentResponseName = "current_response";
constexpr const char* breedingName = "last_breeding_combos";
constexpr const char* noResponse = "[]";

}  // namespace

// --- JSON

PlayerInfo::PlayerInfo(int dataFormat, const JsonObject& json) {
  JsonKeys keys(json, dataFormat);
  visitorKeys(keys);
  ownKeys(keys);
  currentResponse = json.getString(currentResponseName).value_or(noResponse);
}

JsonObjectBuilder PlayerInfo::toJson(JsonObjectBuilder builder, bool includeResponse) const {
  JsonKeys keys(builder);
  PlayerInfo copy = *this;
  copy.visitorKeys(keys);
  copy.ownKeys(keys);
  return builder.add(currentResponseName,
                     includeResponse && !currentResponse.empty() ? currentResponse : noResponse);
}

JsonObjectBuilder PlayerInfo::toVisitorJson(JsonObjectBuilder builder) const {
  JsonKeys keys(builder);
  PlayerInfo(*this).visitorKeys(keys);
  return builder;
}

JsonObject PlayerInfo::toBasicJson() const {
  JsonObjectBuilder builder;
  JsonKeys keys(builder);
  PlayerInfo(*this).basicKeys(keys);
  return builder.build();
}

void PlayerInfo::loadPreset(const JsonObject& json) {
  JsonKeys keys(json, 0);
  keys.key("level", level);
  keys.key("loadedSession", loadedSessionIndex, loadedSessionIndex);
  keys.key("loadedSequence", loadedSequenceIndex, loadedSequenceIndex);
  keys.key(currentResponseName, currentResponse, noResponse);
}

void PlayerInfo::basicKeys(JsonKeys& json) {
  json.key("user", userId);
  json.key("friend_code", friendCode);
  json.keyUnless("display_name", displayName, "");
  json.keyUnless("display_image", displayImage, "");
  json.keyUnless("display_message", displayMessage, "");
  json.key("level", level);
  json.key("airshipShippingTickets", airshipShippingTickets);
  json.key("airshipAssistTickets", airshipAssistTickets);
  json.key("shippingMonthlyTickets", monthlyShippingTickets);
  json.key("assistMonthlyTickets", monthlyAssistTickets);
}

void PlayerInfo::visitorKeys(JsonKeys& json) {
  basicKeys(json);
  json.key("date_created", dateCreated);
  json.keyUnless("facebook_id", facebookId, "");
  json.keyUnless("gamecenter_id", gamecenterId, "");
  json.key("loadedSession", loadedSessionIndex);
  json.key("loadedSequence", loadedSequenceIndex);
  json.key("tutorial_complete", tutorialComplete, false);
  json.key("admin_mail_id", adminMailId, "0");
  json.key("last_login", lastLogin);
  json.key("last_save", lastSave);
  json.key("static_data_version", staticDataVersion);
  json.key("client_version", clientVersion);
  json.key("client_hash", clientHash);
}

void PlayerInfo::ownKeys(JsonKeys& json) {
  json.key("last_batch", lastBatch);
  json.key("user_game_id", userGameId);
  sessionDeviceKey(json);
  breedingKey(json);
}

void PlayerInfo::sessionDeviceKey(JsonKeys& json) {
  if (json.writing()) {
    if (!sessionDevice) return;
    const JsonObject device = sessionDevice->toJson();
    json.writing()->add(sessionDeviceName, clientVersion >= clientSince::deviceObject
                                               ? Value(device)
                                               : Value(device.ToString()));
  } else if (json.reading()->containsKey(sessionDeviceName)) {
    const Value device = json.reading()->get(sessionDeviceName);
    sessionDevice =
        AuthDevice(device.isTable()
                       ? JsonObject(device)
                       : JsonReader(json.reading()->getString(sessionDeviceName).value_or("")).readObject());
  }
}

void PlayerInfo::breedingKey(JsonKeys& json) {
  std::vector<LastBreedingCombinations> pairs;
  for (const auto& [structureId, pair] : lastBreedingCombinations) pairs.push_back(pair);
  if (json.reading() ? !json.reading()->containsKey(breedingName) : pairs.empty()) return;
  json.key(breedingName, pairs);
  if (json.writing()) return;
  for (const LastBreedingCombinations& pair : pairs) {
    addNew(lastBreedingCombinations, "pairs last bred", pair.breedingStructureId, pair);
  }
}

// --- the pairs last bred

const LastBreedingCombinations* PlayerInfo::getLastBreedingCombination(std::int32_t structureId) const {
  const auto found = lastBreedingCombinations.find(structureId);
  return found == lastBreedingCombinations.end() ? nullptr : &found->second;
}

void PlayerInfo::setLastBreedingCombination(std::int32_t structureId, std::int32_t monsterId1,
                                            std::int32_t monsterId2) {
  lastBreedingCombinations[structureId] = {structureId, monsterId1, monsterId2};
}

void PlayerInfo::RefreshLastBreedingCombination(std::int32_t structureId) {
  const LastBreedingCombinations* pair = getLastBreedingCombination(structureId);
  if (!pair) return;
  const auto isHome = [](std::int32_t monsterId) {
    const std::shared_ptr<PlayerState>& player = GameServerStateBase::Instance().activePlayer;
    const WorldEntityPtr monster = player ? player->findItemInstance(monsterId) : nullptr;
    return monster && monster->islandDatabaseId == coreIslandId();
  };
  if (!isHome(pair->monsterId1) || !isHome(pair->monsterId2)) lastBreedingCombinations.erase(structureId);
}

}  // namespace quav
