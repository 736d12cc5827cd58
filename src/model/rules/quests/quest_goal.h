#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "model/json_keys.h"
#include "model/rules/quests/quest_event.h"

namespace quav {

class DatabaseIDHolder;
class EntityStatic;

// What a quest asks for, as a tree. A leaf waits for events of one kind; the other nodes combine their
// children. Goals never change while they are played: the quest keeps the player's progress in a tree of its
// own.
class QuestGoal {
 public:
  // How deep a tree can be. A node at the last level has no children, whatever its JSON says.
  static constexpr int deepest = 6;

  enum class GoalType : std::int32_t {
    Event,
    CompleteAll,  // children keep their progress
    CompleteAny,
    BooleanAND,  // all children by one batch of events
    BooleanOR,
  };
  enum class CounterType : std::int32_t {
    Count,    // matching events are added up
    Unique,   // different values are collected
    Collect,  // the player must hold that many at the time of an event
  };
  enum class OperatorType : std::int32_t {
    OpAny,
    OpEqual,
    OpNotEqual,
    OpLess,
    OpLessEqual,
    OpGreater,
    OpGreaterEqual
  };
  enum class EventType : std::int32_t { NoneType, IntType, DataType };

  struct Counter {
    CounterType type = CounterType::Count;
    std::int64_t count = 1;

    std::string ToString() const;
  };

  QuestGoal() = default;
  explicit QuestGoal(const JsonObject& json) { readRecord(*this, 0, json); }
  // A leaf.
  QuestGoal(QuestEventName eventName, OperatorType eventOperator, std::int64_t value, Counter count)
      : count(count), eventName(eventName), eventOperator(eventOperator), value(value) {}
  void jsonKeys(JsonKeys& json) { keysAtDepth(json, 1); }
  JsonObject toJson() const { return recordBuilder(*this).build(); }

  // --- what it waits for
  bool isEvent() const { return goalType == GoalType::Event; }
  EventType Type() const;
  const DatabaseIDHolder* BoundData() const;  // the definition that `value` names; none when there is none
  const EntityStatic* countable() const;      // the same, when players can hold it
  std::int32_t entryId() const;               // of whatever catalogue entry it is about; 0 for none
  bool matches(const QuestEvent& event) const;
  static bool Evaluate(OperatorType op, std::int64_t left, std::int64_t right);

  // --- the whole tree
  bool hasObjectGoal(const DatabaseIDHolder& object) const;
  void CollectEvents(std::vector<QuestEventName>& events) const;  // each once

  // --- what the player reads
  std::int64_t quantity() const { return count.count < 2 ? 1 : count.count; }
  std::string Description() const;

  GoalType goalType = GoalType::Event;
  std::string description;  // a localization key, or the text itself
  Counter count;
  std::vector<QuestGoal> goals;

  // Only of a leaf.
  QuestEventName eventName = QuestEventName::INVALID;
  OperatorType eventOperator = OperatorType::OpAny;
  std::int64_t value = 0;

 private:
  void keysAtDepth(JsonKeys& json, int depth);
  void counterKeys(JsonKeys& json);
  void fillDescription(std::string& text) const;
};

}  // namespace quav
