#include "model/rules/quests/quest.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "base/numbers.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/game/game_server_state_base.h"
#include "model/rules/quests/quest_static.h"

namespace quav {
namespace {

// What one batch of events does to a log.
class Progress {
 public:
  Progress(const QuestEventBatch& events, const QuestGoal*& completedGoal)
      : events_(events), completedGoal_(completedGoal) {}

  // Whether the goal is met. Children of nodes that want everything at once are only tried, not recorded.
  bool process(const QuestGoal& goal, QuestLog& log, bool isRecorded) {
    if (log.result) return true;
    if (goal.isEvent()) return processLeaf(goal, log, isRecorded);
    if (!processChildren(goal, log, isRecorded)) return false;
    if (!isRecorded) return true;
    log.result = true;
    if (goal.count.type == QuestGoal::CounterType::Count && goal.count.count >= 2) {
      log.count = wrappingAdd(log.count, 1);
      log.result = log.count >= goal.count.count;
    }
    hasChanged = true;
    return log.result;
  }

  bool hasChanged = false;

 private:
  bool processChildren(const QuestGoal& goal, QuestLog& log, bool isRecorded) {
    using enum QuestGoal::GoalType;
    const bool areRecorded = goal.goalType == BooleanAND  ? false
                             : goal.goalType == BooleanOR ? isRecorded
                                                          : true;
    std::size_t met = 0;
    // All of them, even when the outcome is known: each keeps its own progress.
    for (std::size_t i = 0; i < goal.goals.size(); ++i)
      met += process(goal.goals[i], log.get(i), areRecorded);

    const bool isAnyEnough = goal.goalType == CompleteAny || goal.goalType == BooleanOR;
    const bool isMet = isAnyEnough ? met > 0 : met == goal.goals.size();
    if (isMet && (goal.goalType == BooleanAND || goal.goalType == BooleanOR)) completedGoal_ = &goal;
    return isMet;
  }

  bool processLeaf(const QuestGoal& goal, QuestLog& log, bool isRecorded) {
    for (const QuestEvent& event : events_) {
      if (!goal.matches(event) || !isMetBy(event, goal, log, isRecorded)) continue;
      completedGoal_ = &goal;
      hasChanged = true;
      if (isRecorded) log.result = true;
      return true;
    }
    return false;
  }

  bool isMetBy(const QuestEvent& event, const QuestGoal& goal, QuestLog& log, bool isRecorded) {
    const std::int64_t wanted = goal.count.count;
    if (goal.count.type == QuestGoal::CounterType::Collect) {
      const EntityStatic* item = goal.countable();
      return !item || item->getCount() >= wanted;
    }
    if (wanted < 1) return true;
    if (goal.count.type == QuestGoal::CounterType::Unique) {
      auto size = static_cast<std::int64_t>(log.uniques.size());
      if (!contains(log.uniques, event.value)) {
        ++size;
        if (isRecorded) {
          log.uniques.push_back(event.value);
          hasChanged = true;
        }
      }
      return size >= wanted;
    }
    completedGoal_ = &goal;
    const std::int32_t count = wrappingAdd(log.count, event.count);
    if (isRecorded) {
      log.count = count;
      hasChanged = true;
    }
    return count >= wanted;
  }

  const QuestEventBatch& events_;
  const QuestGoal*& completedGoal_;
};

// What the goals ask about, in its order.
QuestEventBatch relevant(const QuestEventBatch& events, const Quest& quest) {
  const std::vector<QuestEventName> names = quest.Events();
  QuestEventBatch kept;
  std::ranges::copy_if(events, std::back_inserter(kept),
                       [&](const QuestEvent& event) { return contains(names, event.eventName); });
  return kept;
}

}  // namespace

// --- making, reading and writing

std::shared_ptr<Quest> Quest::Create(const QuestStatic& definition) {
  return Create(
      std::shared_ptr<const QuestStatic>(std::shared_ptr<void>(), &definition));  // owned by the catalogue
}

std::shared_ptr<Quest> Quest::Create(std::shared_ptr<const QuestStatic> definition) {
  auto quest = std::make_shared<Quest>();
  quest->data = std::move(definition);
  quest->log.emplace();
  const std::int32_t delay = cut32(quest->data->startTime), length = cut32(quest->data->endTime);
  if (quest->data->endTime > 0 || quest->data->startTime > 0) {
    ServerTime start = GameServerStateBase::Instance().currentFrameTime, end = start;
    start.addSeconds(delay);
    end.addSeconds(wrappingAdd(delay, length));
    quest->timer = EventTimer(start, end);
  }
  return quest;
}

std::shared_ptr<Quest> Quest::Create(int dataFormat, const JsonObject& json, bool isAchievement) {
  auto quest = std::make_shared<Quest>();
  if (json.containsKey("questdata")) {
    quest->data = QuestStatic::Create(dataFormat, json.getJsonObject("questdata"));
  } else {
    const std::int32_t id = json.getInt("quest_id");
    const GameStaticState* catalogue = GameServerStateBase::Instance().getStaticData();
    const QuestStatic* known = !catalogue      ? nullptr
                               : isAchievement ? catalogue->achievement(id)
                                               : catalogue->quest(id);
    if (!known) {
      Log::warning("Couldn't find {} ({})", isAchievement ? "achievement" : "quest", id);
      quest->unknown_ = json;
      return quest;
    }
    quest->data = std::shared_ptr<const QuestStatic>(std::shared_ptr<void>(), known);
  }
  quest->log = QuestLog::read(json.getJsonObject("log"), quest->data->genericDataType);
  if (json.containsKey("timer")) {
    quest->timer = *createFromJson<EventTimer>(dataFormat, json.getJsonObject("timer"));
  }
  if (quest->data->hasProperty(QuestStatic::PROP_PASSTHROUGH) && json.containsKey("passed")) {
    quest->passedEvents = fromJson<std::vector<QuestEventBatch>>(json.get("passed"), dataFormat);
  }
  if (json.containsKey("isNew")) quest->isNew = json.getBoolean("isNew");
  return quest;
}

JsonObject Quest::toJson() const {
  if (!data) return unknown_;
  JsonObjectBuilder json;
  if (isGenerated()) {
    json.add("questdata", data->toJson());
  } else {
    json.add("quest_id", data->getDatabaseID());
  }
  QuestLog written = log.value_or(QuestLog());  // writing makes the children that are missing
  json.add("log", written.write(data->goals, data->genericDataType));
  json.add("timer", timer.toJson()).add("isNew", isNew);
  if (data->hasProperty(QuestStatic::PROP_PASSTHROUGH) && !passedEvents.empty()) {
    json.add("passed", asJson(passedEvents));
  }
  return json.build();
}

JsonArray dictToJson(const OrderMap& orders) {
  JsonArrayBuilder array;
  for (const auto& [id, quest] : orders) {
    array.add(JsonObjectBuilder().add("monster", id).add("quest", quest->toJson()));
  }
  return array.build();
}

OrderMap jsonToDict(int dataFormat, const JsonArray& array) {
  OrderMap orders;
  for (const JsonObject& order : array.objects()) {
    addNew(orders, "orders", order.getInt("monster"),
           Quest::Create(dataFormat, order.getJsonObject("quest"), false));
  }
  return orders;
}

// --- what it is

std::int32_t Quest::getDatabaseID() const {
  if (data) return data->getDatabaseID();
  return Value(unknown_).isNull() ? 0 : unknown_.getInt("quest_id");
}

std::vector<QuestEventName> Quest::Events() const {
  std::vector<QuestEventName> events;
  if (data) data->goals.CollectEvents(events);
  return events;
}

std::string Quest::Description() const { return data ? data->goals.Description() : ""; }

std::string Quest::ToString() const {
  return data ? data->ToString() : fmt::format("Quest {}", getDatabaseID());
}

// --- how far it has come

void Quest::recursivelyComplete() {
  if (log) log->recursivelyComplete();
}

bool Quest::processEvent(const QuestEventBatch& events, const QuestGoal*& completedGoal) {
  const QuestEventBatch kept = relevant(events, *this);
  if (kept.empty()) return false;
  if (!log) log.emplace();
  Progress progress(kept, completedGoal);
  progress.process(data->goals, *log, true);
  if (progress.hasChanged && data->hasProperty(QuestStatic::PROP_PASSTHROUGH)) passedEvents.push_back(events);
  return progress.hasChanged;
}

bool Quest::wouldComplete(const QuestEventBatch& events) const {
  const QuestEventBatch kept = relevant(events, *this);
  if (kept.empty()) return false;
  const QuestGoal* completedGoal = nullptr;
  QuestLog tried = log.value_or(QuestLog());
  return Progress(kept, completedGoal).process(data->goals, tried, true);
}

}  // namespace quav
