#include "model/rules/quests/quest_log.h"

#include "model/rules/quests/quest_goal.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

// No tree of goals is deeper, so neither is what is read from a damaged save.
QuestLog readAtDepth(const JsonObject& json, QuestGenericDataType dataType, int depth) {
  QuestLog log;
  log.result = json.getBoolean("result");
  log.count = json.getInt("count");
  if (dataType == QuestGenericDataType::TYPE_UNIQUE && json.containsKey("data")) {
    for (const Value& value : json.getJsonArray("data").elements()) {
      log.uniques.push_back(parseNumberText(readString(value)));
    }
  }
  if (depth < QuestGoal::deepest && json.containsKey("goals")) {
    for (const JsonObject& part : json.getJsonArray("goals").objects()) {
      log.goals.push_back(readAtDepth(part, dataType, depth + 1));
    }
  }
  return log;
}

}  // namespace

QuestLog QuestLog::read(const JsonObject& json, QuestGenericDataType dataType) {
  return readAtDepth(json, dataType, 1);
}

JsonObjectBuilder QuestLog::write(const QuestGoal& goal, QuestGenericDataType dataType) {
  JsonObjectBuilder json;
  json.add("result", result);
  if (goal.count.count > 0 && goal.count.type == QuestGoal::CounterType::Unique) {
    JsonArrayBuilder values;
    if (dataType == QuestGenericDataType::TYPE_UNIQUE) {
      for (const std::int64_t value : uniques) values.add(std::to_string(value));
    }
    json.add("data", values);
  } else if (goal.count.count > 0 && goal.count.type == QuestGoal::CounterType::Count) {
    json.add("count", count);
  }
  if (!goal.goals.empty() && !goals.empty()) {
    JsonArrayBuilder parts;
    for (std::size_t i = 0; i < goal.goals.size(); ++i) parts.add(get(i).write(goal.goals[i], dataType));
    json.add("goals", parts);
  }
  return json;
}

QuestLog& QuestLog::get(std::size_t index) {
  if (index >= goals.size()) goals.resize(index + 1);
  return goals[index];
}

void QuestLog::recursivelyComplete() {
  result = true;
  for (QuestLog& part : goals) part.recursivelyComplete();
}

}  // namespace quav
