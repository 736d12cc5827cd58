// The goals say what to do next, and pay for what is done.

#include <algorithm>

#include "client/game_server_state.h"
#include "commands/quests/collecting.h"
#include "engine/ui/button.h"
#include "menus/goals/goal_list_entry.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/hud/hud_script.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "tutorials/tutorial_steps.h"

namespace quav {
namespace {

struct GoalStep : TutorialBase {
  Routine<> Teach() override {
    if (!openMenu<GoalMenuScript>()) locks().closeMenus();
    locks().allowFeature(HudFeature::goals);
    co_await say();
    co_await guide([] { return next(); });
  }

  static Sign next() {
    const auto* goals = openMenu<GoalMenuScript>();
    if (!goals)
      return {&UIManager::Instance()->hud->featureButton(HudFeature::goals), nullptr,
              NotificationDirection::right};
    for (const QuestListEntryScript* entry : goals->object().allInChildren<QuestListEntryScript>()) {
      SceneObject& button = entry->collectRewardButton->object();
      if (button.isActive()) return {&button};
    }
    return {};
  }
};

struct TutorialToDoListIntro : GoalStep {
  bool IsDone() const override { return openMenu<GoalMenuScript>(); }
};

struct TutorialToDoListEnd : GoalStep {
  bool IsDone() const override {
    GameServerState& game = GameServerState::Instance();
    return std::ranges::none_of(game.activePlayer->activeQuests, [&](const QuestPtr& quest) {
      return quest->data && quest->data->hasProperty(QuestStatic::PROP_VISIBLE) &&
             game.isValidCommand(*game.command<GameQuestCollect>(quest->getDatabaseID()), false);
    });
  }
};

}  // namespace

void addGoalSteps(TutorialSteps& steps) { steps.add<TutorialToDoListIntro, TutorialToDoListEnd>(); }

}  // namespace quav
