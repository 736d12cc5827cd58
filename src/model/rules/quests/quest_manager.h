#pragma once

#include "base/event.h"
#include "model/rules/quests/quest_manager_base.h"

namespace quav {

// The client's quest manager: it also tells the menus, toasts and tutorials what happens.
class QuestManager : public QuestManagerBase {
 public:
  static QuestManager& Instance();  // that of the game

  Event<const QuestPtr&, const QuestGoal*> QuestUpdate;  // not while confirmed commands are replayed
  Event<const QuestPtr&, const QuestGoal*> AchievementUpdate;
  Event<const QuestPtr&> QuestAdded;
  Event<> DailyQuestsUpdated;  // the server has sent some

  const QuestStatic* CurrentTutorial = nullptr;  // not collected by itself

 protected:
  void triggerEventUpdate(const QuestPtr& quest, const QuestGoal* completedGoal) override;
  void triggerAchievementUpdate(const QuestPtr& quest, const QuestGoal* completedGoal) override;
  void questAdded(const QuestPtr& quest) override { QuestAdded(quest); }
};

}  // namespace quav
