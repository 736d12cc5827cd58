#include "model/rules/quests/quest_static.h"

#include "base/numbers.h"
#include "model/rules/quests/quest_event_name.h"

namespace quav {
namespace {

// Whether the value of such an event is the id of a catalogue entry.
bool isAboutEntry(QuestEventName event) {
  switch (event) {
    case QuestEventName::CRAFT_ITEM:
    case QuestEventName::STRUCTURE_BUY:
    case QuestEventName::MONSTER_HATCH:
    case QuestEventName::MONSTER_FEED_QUEST:
    case QuestEventName::MONSTER_FEED_ORDER:
    case QuestEventName::BOAT_FEED:
    case QuestEventName::OBSTACLE_REMOVE:
    case QuestEventName::MONSTER_STATIC:
    case QuestEventName::STRUCTURE_STATIC:
    case QuestEventName::WORLDENTITY_STATIC:
    case QuestEventName::RECIPE_STATIC:
    case QuestEventName::FIND_HIDDEN_ITEM:
    case QuestEventName::MONSTER_ENTER_CAVE:
    case QuestEventName::CAVE_COLLECT_ITEM:
    case QuestEventName::TELEPORT_MONSTER_STATIC:
    case QuestEventName::MARKET_AD_SELL:
    case QuestEventName::IN_INVENTORY:
    case QuestEventName::STRUCTURE_BUY_DIAMONDS:
    case QuestEventName::STRUCTURE_OWNED:
    case QuestEventName::MONSTER_BONUS_ASSIGNED:
      return true;
    default:
      return false;
  }
}

bool isEvent(const JsonObject& goal) { return goal.getInt("goalType") == 0; }

std::int32_t entryOf(const JsonObject& goal) {
  if (!isEvent(goal) || !isAboutEntry(static_cast<QuestEventName>(goal.getInt("event")))) return 0;
  return cut32(parseNumber<std::int64_t>(goal.getString("value").value_or(""), NumberStyle::integer));
}

}  // namespace

void QuestStatic::describe(TypeBuilder<QuestStatic>& type) {
  type.base<Asset>();
  type.field("IconRef", &QuestStatic::IconRef);
}

std::shared_ptr<QuestStatic> QuestStatic::Create(int /*dataFormat*/, const JsonObject& json) {
  auto quest = std::make_shared<QuestStatic>();
  quest->json_ = json;
  quest->databaseId = json.getInt("database_id");
  quest->properties = json.getInt("properties");
  if (json.containsKey("dName")) quest->setName(json.getString("dName").value_or(""));

  const JsonObject goals = json.getJsonObject("goals");
  if (isEvent(goals)) {
    quest->goalEntries_.push_back(entryOf(goals));
  } else {
    const JsonArray parts = goals.getJsonArray("goals");
    for (std::int32_t i = 0, count = parts.size(); i < count; ++i) {
      quest->goalEntries_.push_back(entryOf(parts.getJsonObject(i)));
    }
  }
  const JsonArray rewards = json.getJsonArray("rewards");
  for (std::int32_t i = 0, count = rewards.size(); i < count; ++i) {
    const JsonObject reward = rewards.getJsonObject(i);
    quest->rewards.push_back(std::make_shared<InventoryEntity>(reward.getInt("item"), reward.getInt("count")));
  }
  return quest;
}

JsonObject QuestStatic::toJson() const {
  JsonObjectBuilder written;
  for (const std::string& key : json_.keySet()) {
    written.add(key, key == "properties" ? Value(properties) : json_.get(key));
  }
  return written.build();
}

void QuestStatic::initNext(const RuntimeDataLookup<QuestStatic>& quests) {
  next.clear();
  const JsonArray ids = json_.getJsonArray("next");
  for (std::int32_t i = 0, count = ids.size(); i < count; ++i) next.push_back(quests.Get(ids.getInt(i)));
}

}  // namespace quav
