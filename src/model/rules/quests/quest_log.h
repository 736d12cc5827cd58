#pragma once

#include <cstdint>
#include <vector>

#include "model/json_keys.h"

namespace quav {

class QuestGoal;
enum class QuestGenericDataType : std::int32_t;

// How far a player has come with one goal; its children with those of the goal, at the same positions. A
// child is made when it is first asked for, so a young log is smaller than its tree of goals.
struct QuestLog {
  // Throws when there is no "result". The values that were collected only count for quests that save them.
  static QuestLog read(const JsonObject& json, QuestGenericDataType dataType);
  // As the goal at the same position has it written.
  JsonObjectBuilder write(const QuestGoal& goal, QuestGenericDataType dataType);

  QuestLog& get(std::size_t index);
  void recursivelyComplete();

  bool result = false;     // met for good
  std::int32_t count = 0;  // of events, or of the times that all the children were met
  std::vector<std::int64_t> uniques;
  std::vector<QuestLog> goals;
};

}  // namespace quav
