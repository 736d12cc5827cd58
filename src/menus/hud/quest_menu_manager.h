#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class Quest;
class QuestGoal;
class TutorialSet;
class TweenPosition;

// What explains itself once a quest is done.
struct QuestTriggeredTutorial {
  static void describe(TypeBuilder<QuestTriggeredTutorial>& type);

  std::int32_t quest = 0;
  std::shared_ptr<TutorialSet> set;
};

// The HUD's side of the quests: its button opens the goals and says when there is something new, and what has
// just been done is told at once.
class QuestMenuManager final : public Component {
 public:
  static void describe(TypeBuilder<QuestMenuManager>& type);

  void ToggleMenu();  // the goals
  std::int32_t getNumNewQuests() const;

  void OnStarted() override;
  void OnFrame() override;

 private:
  void questDone(const Quest& quest, const QuestGoal* goal);  // the one that was missing
  void achievementDone(const Quest& achievement, const QuestGoal* goal);
  void tellDone(const Quest& quest, const QuestGoal* goal);
  Routine<> showNotification(std::string title);
  Routine<> soundNewQuest();
  Routine<> teachAfter(std::int32_t quest);
  void launchTutorials(std::function<bool(std::int32_t quest)> isMeant);
  void showBadges();

  bool isSomethingDone_ = false;           // since the player last looked at the goals
  std::int32_t newQuests_ = 0;             // as the badge tells
  std::set<std::int32_t> achievementIds_;  // that were told
  RoutineHandle notification_, newQuest_;
  double nextCheck_ = 0;  // of what has run out
  std::vector<QuestTriggeredTutorial> questTriggeredTutorials_;

  Ref<SceneObject> newQuestNotification_, updatedQuestNotification_;
  Ref<TweenPosition> questNotification_;
  Ref<Label> questName_;
};

}  // namespace quav
