#include "base/containers.h"
#include "base/numbers.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/player/entities/monster.h"
#include "model/player/friend.h"
#include "model/player/island.h"
#include "model/player/player_state.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/mail/token_box.h"
#include "model/rules/market/player_market.h"
#include "model/rules/quests/quest.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

constexpr const char* versionKey = "versionCode";
constexpr const char* islandsKey = "islands";
constexpr const char* questsKey = "quests";
constexpr const char* playerInfoKey = "player_info";
constexpr const char* inventoryKey = "inventory";
constexpr const char* spinnersKey = "spinners";
constexpr const char* testerKey = "tester";
constexpr const char* adSegmentDataKey = "ad_segment_data";
constexpr const char* voterBoxKey = "voterBox";
constexpr const char* marketKey = "market";
constexpr const char* mailKey = "mail";
constexpr const char* tokenBoxKey = "tokenBox";

constexpr const char* questCounterKey = "questCounter";
constexpr const char* questRngKey = "questRNG";
constexpr const char* serverRngKey = "serverRNG";
constexpr const char* ordersKey = "orders";
constexpr const char* activeQuestsKey = "active_quests";
constexpr const char* completedQuestsKey = "completed_quests";
constexpr const char* collectedQuestsKey = "collected_quests";
constexpr const char* activeAchievementsKey = "active_achievements";
constexpr const char* serverQuestCounterKey = "serverQuestCounter";

constexpr const char* globalRngKey = "myGlobalRNG";
constexpr const char* instanceCounterKey = "instanceCounter";
constexpr const char* itemsKey = "inv_items";
constexpr const char* escrowKey = "escrow_items";
constexpr const char* storageKey = "storage";
constexpr const char* storage2Key = "storage2";  // for what comes from other islands than the core island

constexpr const char* cheatTimeKey = "cheatTime";
constexpr const char* activeTimeKey = "activeTime";
constexpr const char* accountTimeKey = "accountCreation";

// Pieces that can also stand in a file of their own name themselves once more inside.
JsonObject underItsKey(const char* key, Value piece) {
  return JsonObjectBuilder().add(key, std::move(piece)).build();
}

// That inner piece: a handle over nothing when there is none.
JsonObject innerPiece(const JsonObject& json, const char* key) {
  return json.containsKey(key) ? json.getJsonObject(key).getJsonObject(key) : JsonObject();
}
bool isSet(const JsonObject& json) { return !Value(json).isNull(); }

JsonArray questsToJson(const std::vector<QuestPtr>& quests) {
  JsonArrayBuilder array;
  for (const QuestPtr& quest : quests) array.add(quest->toJson());
  return array.build();
}

std::vector<QuestPtr> questsOf(const JsonObject& json, const char* key, int dataFormat,
                               bool areAchievements) {
  std::vector<QuestPtr> quests;
  for (const JsonObject& quest : json.getJsonArray(key).objects()) {
    quests.push_back(Quest::Create(dataFormat, quest, areAchievements));
  }
  return quests;
}

}  // namespace

// --- writing

JsonObject PlayerState::toJson() const {
  JsonObjectBuilder json;
  addPublicDataToJson(json);
  addPrivateDataToJson(json);
  json.add(marketKey, marketToJson()).add(mailKey, mailboxToJson()).add(tokenBoxKey, tokenBoxToJson());
  return json.build();
}

JsonObject PlayerState::toVisitJson() const {
  if (GameServerStateBase::Instance().getClientVersion() < clientSince::visitorForm) return toJson();
  JsonObjectBuilder json;
  addPublicDataToJson(json);
  json.add(playerInfoKey, info.toVisitorJson(JsonObjectBuilder())).add(marketKey, marketToJson());
  return json.build();
}

void PlayerState::addPublicDataToJson(JsonObjectBuilder& json) const {
  json.add(versionKey, GameServerStateBase::Instance().getClientVersion());
  json.add(islandsKey, islandsToJson()).add(questsKey, questToJson());
}

void PlayerState::addPrivateDataToJson(JsonObjectBuilder& json) const {
  json.add(playerInfoKey, playerInfoToJson())
      .add(inventoryKey, inventoryToJson())
      .add(spinnersKey, spinnersToJson());
  json.add(testerKey, testerToJson())
      .add(adSegmentDataKey, AdSegmentDataToJson())
      .add(voterBoxKey, voterBoxToJson());
}

JsonObject PlayerState::islandsToJson() const {
  JsonArrayBuilder islands;
  for (const auto& [id, island] : islandMap) islands.add(island->toJson());
  for (const auto& [id, island] : retiredIslands) islands.add(island);
  return underItsKey(islandsKey, islands);
}

JsonObject PlayerState::voterBoxToJson() const { return underItsKey(voterBoxKey, voterBox.toJson()); }
JsonObject PlayerState::marketToJson() const {
  return market ? underItsKey(marketKey, market->toJson()) : JsonObjectBuilder().build();
}
JsonObject PlayerState::mailboxToJson() const {
  return mailbox ? underItsKey(mailKey, mailbox->toJson()) : JsonObjectBuilder().build();
}
JsonObject PlayerState::tokenBoxToJson() const {
  return tokenBox ? underItsKey(tokenBoxKey, tokenBox->toJson()) : JsonObjectBuilder().build();
}

JsonObject PlayerState::questToJson() const {
  JsonObjectBuilder json;
  json.add(questCounterKey, questIdCounter);
  json.add(questRngKey, questRNG.value_or(RNG()).toJson());
  if (serverRNG) json.add(serverRngKey, serverRNG->toJson());
  json.add(ordersKey, dictToJson(orderMap));
  json.add(activeQuestsKey, questsToJson(activeQuests));
  json.add(completedQuestsKey, asJson(completedQuests));
  json.add(collectedQuestsKey, asJson(collectedQuests));
  json.add(activeAchievementsKey, questsToJson(activeAchievements));
  json.add(serverQuestCounterKey, serverQuestIdCounter);
  return json.build();
}

JsonObject PlayerState::inventoryToJson() const {
  JsonObjectBuilder json;
  json.add(globalRngKey, myGlobalRNG.toJson()).add(instanceCounterKey, instanceIdCounter);
  json.add(itemsKey, inventory.toJson())
      .add(escrowKey, inventoryEscrow.toJson())
      .add(storageKey, storageToJson());
  return json.build();
}

JsonObject PlayerState::storageToJson() const {
  JsonArrayBuilder fromCore, fromElsewhere;
  for (const auto& [instanceId, stored] : storage) {
    if (stored.islandId == coreIslandId()) {
      fromCore.add(instanceId);
    } else {
      fromElsewhere.add(recordBuilder(stored));
    }
  }
  return JsonObjectBuilder().add(storageKey, fromCore).add(storage2Key, fromElsewhere).build();
}

JsonObject PlayerState::testerToJson() const {
  JsonObjectBuilder json;
  if (cheatTime > 0) json.add(cheatTimeKey, cheatTime);
  json.add(
      activeTimeKey,
      wrappingAdd(activeTime, sessionStart.elapsedSeconds(GameServerStateBase::Instance().internalNow())));
  testerAccountCreation.SaveToJson(accountTimeKey, json);
  return json.build();
}

// --- reading

PlayerState::PlayerState(int dataFormat, const JsonObject& json)
    : PlayerState(GameServerStateBase::Instance().internalNow()) {
  const JsonObject marketJson = innerPiece(json, marketKey);
  market = isSet(marketJson) ? std::make_shared<PlayerMarket>(dataFormat, marketJson)
                             : std::make_shared<PlayerMarket>(tuning().marketStartingSlots);
  const JsonObject voterBoxJson = innerPiece(json, voterBoxKey);
  if (isSet(voterBoxJson)) voterBox = VoterBox(dataFormat, voterBoxJson);
  if (json.containsKey(adSegmentDataKey))
    readRecord(adData, dataFormat, json.getJsonObject(adSegmentDataKey));
  if (json.containsKey(playerInfoKey)) info = PlayerInfo(dataFormat, json.getJsonObject(playerInfoKey));
  if (json.containsKey(inventoryKey)) inventoryFromJson(dataFormat, json.getJsonObject(inventoryKey));
  if (json.containsKey(spinnersKey)) readRecord(spinnerData, dataFormat, json.getJsonObject(spinnersKey));
  if (json.containsKey(testerKey)) testerFromJson(json.getJsonObject(testerKey));
  if (json.containsKey(islandsKey)) islandsFromJson(dataFormat, json.getJsonObject(islandsKey));
  if (json.containsKey(questsKey)) questsFromJson(dataFormat, json.getJsonObject(questsKey));

  // An empty object stands for none, but without the key there is an empty one.
  const JsonObject mailJson = innerPiece(json, mailKey);
  if (isSet(mailJson)) {
    mailbox = std::make_shared<Mailbox>(dataFormat, mailJson);
  } else if (!json.containsKey(mailKey)) {
    mailbox = std::make_shared<Mailbox>();
  }
  const JsonObject tokenBoxJson = innerPiece(json, tokenBoxKey);
  if (isSet(tokenBoxJson)) {
    tokenBox = std::make_shared<TokenBox>(dataFormat, tokenBoxJson);
  } else if (!json.containsKey(tokenBoxKey)) {
    tokenBox = std::make_shared<TokenBox>();
  }
  recordStoredMonsters();
  mostRecentLevel = info.level;
}

void PlayerState::inventoryFromJson(int dataFormat, const JsonObject& json) {
  myGlobalRNG = RNG(json.getJsonObject(globalRngKey));
  instanceIdCounter = json.getInt(instanceCounterKey);
  inventory = Inventory(dataFormat, json.getJsonObject(itemsKey));
  if (json.containsKey(escrowKey)) inventoryEscrow = Inventory(dataFormat, json.getJsonObject(escrowKey));
  if (json.containsKey(storageKey)) storageFromJson(dataFormat, json.getJsonObject(storageKey));
}

void PlayerState::storageFromJson(int dataFormat, const JsonObject& json) {
  const auto add = [this](const StorageMeta& stored) {
    addNew(storage, "stored entities", stored.instanceId, stored);
  };
  if (json.containsKey(storage2Key)) {
    for (const StorageMeta& stored : fromJson<std::vector<StorageMeta>>(json.get(storage2Key), dataFormat))
      add(stored);
  }
  if (json.containsKey(storageKey)) {
    for (const std::int32_t id : fromJson<std::vector<std::int32_t>>(json.get(storageKey), dataFormat)) {
      add({id, coreIslandId()});
    }
  }
}

void PlayerState::testerFromJson(const JsonObject& json) {
  cheatTime = json.getInt(cheatTimeKey);
  activeTime = json.containsKey(activeTimeKey) ? json.getJsonNumber(activeTimeKey).longValue() : cheatTime;
  if (json.containsKey(accountTimeKey)) {
    testerAccountCreation = ServerTime(accountTimeKey, json);
  } else {
    testerAccountCreation.addSeconds(cheatTime);
  }
}

void PlayerState::islandsFromJson(int dataFormat, const JsonObject& json) {
  for (const JsonObject& island : json.getJsonArray(islandsKey).objects()) {
    const std::int32_t id = island.getInt("id");
    if (findDefinition<IslandStatic>(id)) {
      addIslandDirectly(std::make_shared<Island>(dataFormat, island));
    } else {
      retiredIslands.insert_or_assign(id, island);
    }
  }
}

void PlayerState::questsFromJson(int dataFormat, const JsonObject& json) {
  orderMap = jsonToDict(dataFormat, json.getJsonArray(ordersKey));
  questIdCounter = json.getInt(questCounterKey);
  questRNG = RNG(json.getJsonObject(questRngKey));
  serverRNG =
      json.containsKey(serverRngKey) ? RNG(json.getJsonObject(serverRngKey)) : RNG::create(RNG::createSeed());
  activeQuests = questsOf(json, activeQuestsKey, dataFormat, false);
  activeAchievements = questsOf(json, activeAchievementsKey, dataFormat, true);
  completedQuests = fromJson<std::vector<std::int32_t>>(json.get(completedQuestsKey), dataFormat);
  collectedQuests = fromJson<std::vector<std::int32_t>>(json.get(collectedQuestsKey), dataFormat);
  serverQuestIdCounter = json.getInt(serverQuestCounterKey);
}

// Monsters that wait in storage count as collected on the island from which they came.
void PlayerState::recordStoredMonsters() {
  const IslandStatic* limbo = limboIsland();
  for (const auto& [id, island] : islandMap) {
    if (limbo && id == limbo->getDatabaseID()) continue;
    for (const std::shared_ptr<Monster>& monster : getStorageMonsters(id)) {
      island->UpdateCollectedMonsters(monster->staticData.Id());
    }
  }
}

}  // namespace quav
