#include "model/rules/quests/quest_static.h"

namespace quav {

std::shared_ptr<QuestStatic> QuestStatic::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<QuestStatic>(dataFormat, json);
}

void QuestStatic::describe(TypeBuilder<QuestStatic>& type) {
  type.base<Asset>();
  type.fields<&QuestStatic::IconRef, &QuestStatic::achievementData>();
}

void QuestStatic::jsonKeys(JsonKeys& json) {
  json.key("database_id", databaseId);
  json.keyUnless("name", title, "");
  std::string objectName = name();
  json.keyUnless("dName", objectName, "");
  if (json.reading()) setName(objectName);
  json.key("description", description, "");
  json.key("properties", properties);
  json.key("goals", goals);
  json.key("generic_data_type", genericDataType);
  json.key("active_time", activeTime, {});
  json.key("end_time", endTime);
  json.key("start_time", startTime);
  json.key("sort_priority", sortPriority, 9999);
  json.key("obsolete", isObsolete, false);
  if (json.writing()) {
    std::vector<std::int32_t> ids = nextIds_.value_or(std::vector<std::int32_t>());
    json.key("next", ids);
    JsonArrayBuilder paid;
    for (const InventoryEntityPtr& reward : rewards) {
      paid.add(JsonObjectBuilder().add("item", reward->getDatabaseID()).add("count", reward->count));
    }
    json.writing()->add("rewards", paid);
  } else {
    if (json.reading()->containsKey("next")) json.key("next", nextIds_.emplace());
    rewards.clear();
    const JsonArray paid = json.reading()->getJsonArray("rewards");
    for (const JsonObject& reward : paid.objects()) {
      rewards.push_back(std::make_shared<InventoryEntity>(reward.getInt("item"),
                                                          reward.getJsonNumber("count").longValue()));
    }
  }
}

void QuestStatic::initNext(const RuntimeDataLookup<QuestStatic>& quests) {
  if (!nextIds_) throw NullAccessError(fmt::format("quest {} does not say what follows", databaseId));
  next.clear();
  for (const std::int32_t id : *nextIds_) next.push_back(quests.Get(id));
}

std::string QuestStatic::ToString() const {
  const std::string& shown = Title();
  return shown == "New Quest" && !name().empty() ? name() : shown;
}

}  // namespace quav
