#pragma once

#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class Button;
class LongList;
class Quest;
class QuestStatic;
class Template;

// What is done comes first, then what is for today only. Of those that have not begun only the next is shown.
std::vector<std::shared_ptr<Quest>> goalsInOrder(std::vector<std::shared_ptr<Quest>> quests);

// What there is to do: the player's quests, and on another page the achievements. What is done is collected
// here.
class GoalMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<GoalMenuScript>& type);
  void Init() override;

  void ViewQuests() { view(Page::quests); }
  void ViewAchievements() { view(Page::achievements); }
  void LockAchievements();                       // while the player learns what quests are
  void UpdateList();                             // when there is something else to do
  void PlayParticle(const SceneObject& source);  // for what was collected there

  Ref<Button> questsButton, achievementsButton;
  Ref<LongList> questGrid, achievementGrid;

 protected:
  void Pop() override;
  void cameraScroller_TouchPassed() override { CloseMenu(); }

 private:
  enum class Page { quests, achievements };
  struct Achievement {
    std::shared_ptr<Quest> active;
    const QuestStatic* last;  // of a chain that is done
  };

  void view(Page page);
  LongList& list() const { return page_ == Page::quests ? *questGrid : *achievementGrid; }
  Routine<> showWhatIsDone();
  void markAchievements();
  void tellViewed();

  Page page_ = Page::quests;
  std::vector<std::shared_ptr<Quest>> quests_;
  std::vector<Achievement> achievements_;
  RoutineHandle news_;

  std::shared_ptr<Template> upgradeParticlesTemplate_;
  Ref<SceneObject> questPage_, achievementPage_, emptyNotice_, achievementNotification_;
};

}  // namespace quav
