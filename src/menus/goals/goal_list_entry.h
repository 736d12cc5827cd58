#pragma once

#include <memory>

#include "engine/math.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Button;
class GoalMenuScript;
class Label;
class Layout;
class ProgressBar;
class Quest;
class QuestStatic;
class Sprite;
class SpriteWidget;
class Template;
class TweenPosition;

// A row of the goals menu: what is to be done, how far it is, and what it pays. Rows are used again: each is
// filled whenever another goal comes into sight.
class GoalListEntry : public Component {
 public:
  static void describe(TypeBuilder<GoalListEntry>& type);

  std::shared_ptr<Quest> quest;  // none for a chain of achievements that is done
  Ref<Button> collectRewardButton;

  void dropIn(int place);  // one row after another

 protected:
  void show(const QuestStatic& definition);
  GoalMenuScript& menu() const;

  Ref<Label> name_;
  Ref<Layout> objectiveList_, rewardList_;
  Ref<SpriteWidget> backing_;
  Color normalBacking_, completedBacking_{0.8f, 1, 0.78f, 1}, lockedBacking_{0.8f, 0.8f, 0.85f, 1};

 private:
  Ref<SpriteWidget> questIcon_;
  Ref<TweenPosition> animationRoot_;
  std::shared_ptr<Template> objectiveTemplate_, rewardTemplate_;
  std::shared_ptr<Sprite> standardIcon_;
};

// A quest. Daily ones have an end, and the player can have another one instead. Of one that has not begun
// only the time until then is told.
class QuestListEntryScript final : public GoalListEntry {
 public:
  static void describe(TypeBuilder<QuestListEntryScript>& type);

  void AddEntry(std::shared_ptr<Quest> shown);
  bool CanCollectQuest() const;
  void CollectQuest();
  void ReplaceDailyQuest() { startRoutine(replace(quest)); }
  void ToggleDetails();
  void ShowWay();  // to where it can be done

  void OnFrame() override;

 private:
  Routine<> replace(std::shared_ptr<Quest> unwanted);
  void tellAmounts();  // of what it pays: "+ 30" of a currency, "x 2" of anything else

  Ref<SceneObject> newQuest_, dailyCancelButton_, dailyUnlock_, showMe_;
  Ref<Label> timer_;
  Color dailyBacking_;
  bool isOpen_ = false;
};

// An achievement, or the last one of a chain that is done.
class AchievementListEntry final : public GoalListEntry {
 public:
  static void describe(TypeBuilder<AchievementListEntry>& type);

  void AddEntry(std::shared_ptr<Quest> achievement);
  void AddCompletedEntry(const QuestStatic& last);
  void CollectAchievement();

 private:
  void showProgress(const QuestStatic& definition);
  void showStars(const QuestStatic& definition);

  Ref<ProgressBar> progressBar_;
  Ref<Label> progressBarText_;
  Ref<SpriteWidget> bronzeAward_, silverAward_, goldAward_, currentGoalStar_;
};

}  // namespace quav
