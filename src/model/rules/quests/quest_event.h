#pragma once

#include <cstdint>
#include <vector>

#include "model/json_keys.h"
#include "model/rules/quests/quest_event_name.h"

namespace quav {

// What the value of an event stands for: nothing, a plain number, or the id of a definition of one kind.
enum class BoundType {
  None,
  Number,
  EntityStatic,
  StructureStatic,
  MonsterStatic,
  WorldEntityStatic,
  DecorationStatic,
  IslandStatic,
  QuestStatic,
  RecipeStatic,
  MonsterGene,
  SpinnerBoardStatic,
};
BoundType boundTypeOf(QuestEventName event);
const char* nameOf(QuestEventName event);  // as texts for the player have it; "" for an unknown number

// Something that happened in the game, to what, and how often. Quests count events. What one action brings
// about is handed on as one batch, since some goals want several events together.
class QuestEvent {
 public:
  QuestEvent() = default;
  QuestEvent(QuestEventName eventName, std::int64_t value, std::int32_t count = 1)
      : eventName(eventName), value(value), count(count) {}
  QuestEvent(int dataFormat, const JsonObject& json) { readRecord(*this, dataFormat, json); }
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  friend bool operator==(const QuestEvent&, const QuestEvent&) = default;

  QuestEventName eventName = QuestEventName::INVALID;
  std::int64_t value = 0;
  std::int32_t count = 1;
};

using QuestEventBatch = std::vector<QuestEvent>;

// Numbers that stand in JSON as text, since not every reader keeps 64 bits of a number.
std::int64_t parseNumberText(const std::optional<std::string>& text);
void numberTextKey(JsonKeys& json, NameView name, std::int64_t& number);

}  // namespace quav
