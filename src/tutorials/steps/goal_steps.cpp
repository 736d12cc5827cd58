// The goals say what to do next, and pay for what is done.

#include <algorithm>
#include <set>

#include "client/game_server_state.h"
#include "commands/quests/collecting.h"
#include "engine/ui/button.h"
#include "menus/context/context_bar_script.h"
#include "menus/goals/goal_list_entry.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/hud/hud_script.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "tutorials/tutorial_steps.h"

namespace quav {
namespace {

struct GoalStep : TutorialBase {
  static Sign goalsButton() {
    return {&UIManager::Instance()->hud->featureButton(HudFeature::goals), nullptr,
            NotificationDirection::right};
  }
};

struct TutorialToDoListIntro : GoalStep {
  bool IsDone() const override { return openMenu<GoalMenuScript>(); }
  Routine<> Teach() override {
    locks().closeMenus();
    locks().allowFeature(HudFeature::goals);
    co_await say();
    co_await guide([] { return goalsButton(); });
  }
};

// The first reward that is collected, whichever it is, ends it.
struct TutorialToDoListEnd : GoalStep {
  bool IsDone() const override { return !isTeaching_ && rewards().empty(); }
  Routine<> Teach() override {
    isTeaching_ = true;
    if (!openMenu<GoalMenuScript>()) locks().closeMenus();
    locks().allowFeature(HudFeature::goals);
    co_await say();
    std::set<std::int32_t> offered;
    co_await guide([&]() -> std::optional<Sign> {
      const std::set<std::int32_t> now = rewards();
      offered.insert(now.begin(), now.end());
      if (now.empty() || std::ranges::any_of(offered, isGone)) return std::nullopt;
      auto* goals = openMenu<GoalMenuScript>();
      return goals ? rewardSign(*goals) : goalsButton();
    });
    locks().closeMenus();
    co_await menu().CloseBannerWindow();
  }

  Sign rewardSign(GoalMenuScript& goals) const {
    if (goals.allowPop) {
      locks().keepOpen(goals);
      goals.LockAchievements();
    }
    Sign last{.side = NotificationDirection::below};  // the one above it can be collected, too
    for (const QuestListEntryScript* entry : goals.object().allInChildren<QuestListEntryScript>()) {
      SceneObject& button = entry->collectRewardButton->object();
      if (button.isActive()) last.thing = &button;
    }
    return last;
  }

  static bool isGone(std::int32_t quest) {
    return !QuestManager::Instance().isQuestActive(*GameServerState::Instance().activePlayer, quest);
  }
  static std::set<std::int32_t> rewards() {
    GameServerState& game = GameServerState::Instance();
    std::set<std::int32_t> quests;
    for (const QuestPtr& quest : game.activePlayer->activeQuests) {
      if (quest->data && quest->data->hasProperty(QuestStatic::PROP_VISIBLE) &&
          game.isValidCommand(*game.command<GameQuestCollect>(quest->getDatabaseID()), false))
        quests.insert(quest->getDatabaseID());
    }
    return quests;
  }

 private:
  bool isTeaching_ = false;
};

// From now on the goals lead the player.
struct TutorialPostEnd : GoalStep {
  Routine<> Teach() override {
    locks().allowFeature(HudFeature::goals);
    co_await guide([] { return openMenu<GoalMenuScript>() ? std::nullopt : std::optional(goalsButton()); });
    co_await until([] { return !openMenu<GoalMenuScript>(); });
    ContextBarScript& bar = *UIManager::Instance()->hud->contextbar_;
    bar.AllowAllButtons();
    bar.Expand(false);
  }
};

}  // namespace

void addGoalSteps(TutorialSteps& steps) {
  steps.add<TutorialToDoListIntro, TutorialToDoListEnd, TutorialPostEnd>();
}

}  // namespace quav
