#include "model/rules/quests/quest_goal.h"

#include <algorithm>

#include "base/containers.h"
#include "base/numbers.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/game_server_state_base.h"
#include "model/rules/quests/quest_static.h"

namespace quav {

std::string QuestGoal::Counter::ToString() const {
  if (count == 0 || count == 1) return "Count - Single";
  const char* name = type == CounterType::Unique    ? "Unique"
                     : type == CounterType::Collect ? "Collect"
                                                    : "Count";
  return fmt::format("Count - {}: {}", name, count);
}

void QuestGoal::keysAtDepth(JsonKeys& json, int depth) {
  json.key("goalType", goalType);
  json.keyUnless("description", description, "");
  counterKeys(json);
  if (isEvent()) {
    json.key("event", eventName);
    json.key("op", eventOperator);
    numberTextKey(json, "value", value);
    return;
  }
  if (depth == deepest) return;
  if (json.writing()) {
    JsonArrayBuilder parts;
    for (QuestGoal& goal : goals) {
      JsonObjectBuilder part;
      JsonKeys keys(part);
      goal.keysAtDepth(keys, depth + 1);
      parts.add(part);
    }
    json.writing()->add("goals", parts);
  } else {
    const JsonArray parts = json.reading()->getJsonArray("goals");
    goals.clear();
    for (const JsonObject& part : parts.objects()) {
      JsonKeys keys(part, json.dataFormat());
      goals.emplace_back().keysAtDepth(keys, depth + 1);
    }
  }
}

// The kind of counter is told by a key's presence, whatever its value.
void QuestGoal::counterKeys(JsonKeys& json) {
  json.key("count", count.count);
  if (json.writing()) {
    if (count.type == CounterType::Unique) json.writing()->add("unique", true);
    if (count.type == CounterType::Collect) json.writing()->add("collect", true);
  } else {
    count.type = json.reading()->containsKey("unique")    ? CounterType::Unique
                 : json.reading()->containsKey("collect") ? CounterType::Collect
                                                          : CounterType::Count;
  }
}

QuestGoal::EventType QuestGoal::Type() const {
  switch (boundTypeOf(eventName)) {
    case BoundType::None:
      return EventType::NoneType;
    case BoundType::Number:
      return EventType::IntType;
    default:
      return EventType::DataType;
  }
}

const DatabaseIDHolder* QuestGoal::BoundData() const {
  const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
  if (!catalogue) return nullptr;
  const std::int32_t id = cut32(value);
  switch (boundTypeOf(eventName)) {
    case BoundType::QuestStatic:
      return catalogue->quest(id);
    case BoundType::RecipeStatic:
      return catalogue->recipe(id);
    case BoundType::IslandStatic:
      return catalogue->island(id);
    case BoundType::EntityStatic:
    case BoundType::WorldEntityStatic:
    case BoundType::MonsterStatic:
    case BoundType::StructureStatic:
      return catalogue->getItemByID(id);
    default:
      return nullptr;  // nothing asks for the others by their definition
  }
}

const EntityStatic* QuestGoal::countable() const { return dynamic_cast<const EntityStatic*>(BoundData()); }

std::int32_t QuestGoal::entryId() const {
  switch (boundTypeOf(eventName)) {
    case BoundType::None:
    case BoundType::Number:
    case BoundType::IslandStatic:
    case BoundType::QuestStatic:
      return 0;
    default:
      return cut32(value);
  }
}

bool QuestGoal::matches(const QuestEvent& event) const {
  return event.eventName == eventName && Evaluate(eventOperator, event.value, value);
}

bool QuestGoal::Evaluate(OperatorType op, std::int64_t left, std::int64_t right) {
  switch (op) {
    case OperatorType::OpAny:
      return true;
    case OperatorType::OpEqual:
      return left == right;
    case OperatorType::OpNotEqual:
      return left != right;
    case OperatorType::OpLess:
      return left < right;
    case OperatorType::OpLessEqual:
      return left <= right;
    case OperatorType::OpGreater:
      return left > right;
    case OperatorType::OpGreaterEqual:
      return left >= right;
  }
  return false;
}

bool QuestGoal::hasObjectGoal(const DatabaseIDHolder& object) const {
  return BoundData() == &object ||
         std::ranges::any_of(goals, [&](const QuestGoal& goal) { return goal.hasObjectGoal(object); });
}

void QuestGoal::CollectEvents(std::vector<QuestEventName>& events) const {
  if (eventName != QuestEventName::INVALID && !contains(events, eventName)) {
    events.push_back(eventName);
  }
  for (const QuestGoal& goal : goals) goal.CollectEvents(events);
}

// --- what the player reads

std::string QuestGoal::Description() const {
  if (description.empty()) return "";
  std::string text = Localize_Get(description);
  if (text.empty()) text = description;
  fillDescription(text);
  return text;
}

// Each leaf takes the first place that is left for its kind of event, so that a text can name several.
void QuestGoal::fillDescription(std::string& text) const {
  if (count.count != 0) {
    const EntityStatic* item = count.type == CounterType::Collect ? countable() : nullptr;
    const std::string counted = groupedNumber(count.count);
    text = item ? filled(text, {{"{count}", groupedNumber(item->getCount())}, {"{total}", counted}})
                : filled(text, {{"{count}", counted}});
  }
  for (const QuestGoal& goal : goals) goal.fillDescription(text);
  if (!isEvent() || eventName == QuestEventName::INVALID) return;
  const std::string place = fmt::format("{{{}}}", nameOf(eventName));
  if (Type() == EventType::IntType) {
    replaceFirst(text, place, std::to_string(value));
  } else if (const DatabaseIDHolder* entry = BoundData()) {
    replaceFirst(text, place, fmt::format("{{{}}}", entry->getDatabaseID()));
  }
}

}  // namespace quav
