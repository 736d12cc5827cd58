#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "model/player/entities/event_timer.h"
#include "model/rules/quests/quest_event.h"
#include "model/rules/quests/quest_log.h"

namespace quav {

class QuestGoal;
class QuestStatic;

// One quest, order or achievement of a player: what it asks for, and how far the player has come. Rules
// compare quests by identity, so they are shared.
//
// The catalogue may have dropped what a saved quest asks for. Such a quest has no definition, hears of no
// events, and goes back into the save as it came.
class Quest {
 public:
  static std::shared_ptr<Quest> Create(const QuestStatic& definition);  // of the catalogue
  static std::shared_ptr<Quest> Create(
      std::shared_ptr<const QuestStatic> definition);  // made up for the player
  static std::shared_ptr<Quest> Create(int dataFormat, const JsonObject& json, bool isAchievement);
  JsonObject toJson() const;

  // --- what it is
  const QuestStatic* getStaticQuest() const { return data.get(); }
  std::int32_t getDatabaseID() const;  // that of the definition, also of one that is gone
  bool isGenerated() const { return getDatabaseID() < 0; }
  std::vector<QuestEventName> Events() const;
  std::string Description() const;  // what the player reads: what it is about
  std::string ToString() const;

  // --- how far it has come
  bool IsDone() const { return log && log->result; }
  void recursivelyComplete();
  // Takes a batch of events. True when that changed anything; `completedGoal` becomes the goal that got on,
  // if any.
  bool processEvent(const QuestEventBatch& events, const QuestGoal*& completedGoal);
  // Whether the batch would complete it. Changes nothing.
  bool wouldComplete(const QuestEventBatch& events) const;

  std::shared_ptr<const QuestStatic> data;
  EventTimer timer;  // it hears of events only then
  bool isNew = true;
  std::vector<QuestEventBatch> passedEvents;  // what advanced it, kept only for the quests that follow
  std::optional<QuestLog> log;

 private:
  JsonObject unknown_;
};

using QuestPtr = std::shared_ptr<Quest>;
using OrderMap = std::map<std::int32_t, QuestPtr>;  // by the instance id of who wants something

JsonArray dictToJson(const OrderMap& orders);
OrderMap jsonToDict(int dataFormat, const JsonArray& array);  // throws when two have the same id

}  // namespace quav
