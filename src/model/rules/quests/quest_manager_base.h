#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "model/rules/quests/quest.h"

namespace quav {

class Monster;
class PlayerState;
class Structure;
class WorldEntity;

// Brings the events of the game to a player's quests, orders and achievements, and keeps their lists. It
// holds nothing of the player: each operation is told on whom it works.
class QuestManagerBase {
 public:
  static constexpr std::int32_t LAST_TUTORIAL_QUEST_ID = 75;

  virtual ~QuestManagerBase() = default;

  bool active = true;  // while it is not, events go nowhere

  // --- events; each tells whether anything changed. Listeners may add and collect quests meanwhile: what is
  // new waits for the next event, what is gone hears no more.
  bool triggerEvent(PlayerState& player, ServerTime when, const QuestEventBatch& events);
  bool triggerEvent(const QuestEvent& event, Quest& quest);
  // To new achievements, as if all that the player owns came now.
  void updateRetroactiveAchievements(const PlayerState& player, const std::vector<QuestPtr>& achievements);
  bool updateOwnedStructures(PlayerState& player, ServerTime when);

  // --- quests and achievements
  void addQuest(PlayerState& player, const QuestPtr& quest,
                bool isAchievement);  // never an obsolete one
  void collectQuest(PlayerState& player, const QuestPtr& quest);
  void collectAchievement(PlayerState& player, const QuestPtr& quest);
  void removeQuest(PlayerState& player, const QuestPtr& quest);
  bool isQuestActive(PlayerState& player, std::int32_t questId) const;
  bool isQuestCollected(PlayerState& player, std::int32_t questId) const;
  bool isQuestCompleted(PlayerState& player, std::int32_t questId) const;
  bool isQuestActiveOrCompleted(PlayerState& player, std::int32_t questId) const;
  bool isAchievementActiveOrCompleted(PlayerState& player, std::int32_t questId) const;

  // --- daily quests, which the server makes
  std::vector<QuestPtr> getDailyQuests(PlayerState& player) const;
  std::int32_t getNumDailyQuests(PlayerState& player) const;
  std::int32_t getNumUnlockedDailyQuests(PlayerState& player) const;  // that can be done now

  // --- orders
  void addOrder(PlayerState& player, const QuestPtr& order, const WorldEntity& entity);
  void addDynamicOrder(PlayerState& player, const QuestPtr& order, std::int32_t orderId);
  void removeOrder(PlayerState& player, const WorldEntity& entity);
  void removeBoatOrder(PlayerState& player, const Structure& airship);  // with all its parts
  virtual void boatOrderIsReady(PlayerState& player, Structure& airship, ServerTime when);  // sends it away

  // A new order, which the caller registers: one entry, under the instance id of who wants something. Client
  // and server make the same ones, so the order of the random draws is part of the rule.
  OrderMap createQuestOrder(PlayerState& player, const Monster& monster, std::int32_t islandId);
  OrderMap createQuestOrder(PlayerState& player, const Structure& structure, std::int32_t islandId);

 protected:
  // An event has left a quest or an achievement complete; for achievements also when they only got on through
  // what the player owns already.
  virtual void triggerEventUpdate(const QuestPtr& /*quest*/, const QuestGoal* /*completedGoal*/) {}
  virtual void triggerAchievementUpdate(const QuestPtr& /*quest*/, const QuestGoal* /*completedGoal*/) {}
  virtual void questAdded(const QuestPtr& /*quest*/) {}  // or an achievement

 private:
  using Hook = void (QuestManagerBase::*)(const QuestPtr&, const QuestGoal*);
  bool offer(const std::vector<QuestPtr>& quests, const QuestEventBatch& events, ServerTime when,
             Hook whenDone);
};

}  // namespace quav
