#include "menus/hud/quest_menu_manager.h"

#include <algorithm>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "island/game_state_manager.h"
#include "media/sounds/audio_manager.h"
#include "menus/goals/daily_goals.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/goals/quest_objectives.h"
#include "menus/hud/hud_script.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/quests/tutorial_set.h"
#include "ui/actions/player_action.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"

namespace quav {
namespace {

PlayerState& activePlayer() { return *GameServerState::Instance().activePlayer; }

bool isVisible(const Quest& quest) {
  return quest.data && quest.data->hasProperty(QuestStatic::PROP_VISIBLE) &&
         !quest.data->hasProperty(QuestStatic::PROP_DISABLED);
}

const DailyQuestStaticState& daily() {
  return *GameServerState::Instance().getStaticData()->dailyStaticState;
}

}  // namespace

void QuestTriggeredTutorial::describe(TypeBuilder<QuestTriggeredTutorial>& type) {
  type.fields<&QuestTriggeredTutorial::quest, &QuestTriggeredTutorial::set>();
}

void QuestMenuManager::describe(TypeBuilder<QuestMenuManager>& type) {
  using Manager = QuestMenuManager;
  type.base<Component>();
  type.fields<&Manager::questTriggeredTutorials_>();
  type.needs<&Manager::newQuestNotification_, &Manager::updatedQuestNotification_,
             &Manager::questNotification_, &Manager::questName_>();
  type.operation("ToggleMenu", &Manager::ToggleMenu);
}

void QuestMenuManager::OnStarted() {
  QuestManager& quests = QuestManager::Instance();
  quests.QuestUpdate.subscribe(
      this, [this](const QuestPtr& quest, const QuestGoal* goal) { questDone(*quest, goal); });
  quests.AchievementUpdate.subscribe(this, [this](const QuestPtr& achievement, const QuestGoal* goal) {
    achievementDone(*achievement, goal);
  });
  quests.QuestAdded.subscribe(this, [this](const QuestPtr& quest) {
    nextCheck_ = 0;  // by then the player is the one on the screen, not one that is being read
    const bool isNew = GameServerState::isForFrontEnd && isVisible(*quest) && !quest->isGenerated();
    if (isNew && !newQuest_.running()) newQuest_ = startRoutine(soundNewQuest());
  });
  UIManager::Instance()->hud->PlayerLevelUp.subscribe(this, [](std::int32_t level) {
    if (level >= daily().dailyUnlockLevel) SendDailyQuestRequest();
  });
  if (quests.getNumDailyQuests(activePlayer()) != daily().maxDailyQuests) SendDailyQuestRequest();
  // Whoever was busy with something else then, or has left, is taught when they come back.
  GameStateManager::Instance().IslandLoadComplete.subscribe(this, [this] {
    launchTutorials([](std::int32_t id) {
      const QuestPtr quest = activePlayer().getQuest(id);
      return QuestManager::Instance().isQuestCollected(activePlayer(), id) || (quest && quest->IsDone());
    });
  });
  GameStateManager::Instance().PlayerStateSynced.subscribe(this, &QuestMenuManager::showBadges);
  showBadges();
}

// A new day has new goals, whoever opens the list or not.
void QuestMenuManager::OnFrame() {
  if (engine().time() < nextCheck_) return;
  nextCheck_ = engine().time() + 1;
  dropExpiredQuests();
  showBadges();
}

void QuestMenuManager::ToggleMenu() {
  const auto manager = UIManager::Instance();
  const auto* open = manager->FindActiveMenuOfType<GoalMenuScript>();
  if (open && manager->TopMenu() == &open->object()) return manager->PopMenu();
  manager->PopAll();
  auto* menu = manager->PushMenu<GoalMenuScript>("menu_goals");
  if (!menu) return;
  menu->Init();
  isSomethingDone_ = false;
  showBadges();
}

// --- what is new

std::int32_t QuestMenuManager::getNumNewQuests() const {
  const ServerTime now = GameServerState::Instance().getTime();
  return static_cast<std::int32_t>(
      std::ranges::count_if(activePlayer().activeQuests, [&](const QuestPtr& quest) {
        return isVisible(*quest) && quest->isNew && quest->timer.isActiveAt(now);
      }));
}

// The goals themselves mark what is new while they are open.
void QuestMenuManager::showBadges() {
  const bool areGoalsOpen = UIManager::Instance()->FindActiveMenuOfType<GoalMenuScript>();
  const std::int32_t before = std::exchange(newQuests_, areGoalsOpen ? 0 : getNumNewQuests());
  updatedQuestNotification_->setActive(isSomethingDone_);
  newQuestNotification_->setActive(!isSomethingDone_ && newQuests_ > 0);
  newQuestNotification_->getInChildren<Label>(Inactive::include)->setText(std::to_string(newQuests_));
  if (newQuests_ <= before) return;
  newQuestNotification_->require<TweenScale>().playFromStart();
}

// --- what is done

void QuestMenuManager::questDone(const Quest& quest, const QuestGoal* goal) {
  if (isVisible(quest)) {
    tellDone(quest, goal);
  } else if (contains(quest.Events(), QuestEventName::OBSTACLE_REMOVE_REWARD)) {
    UIManager::Instance()->DisplayNotification("NOTIFICATION_OBSTACLE_REWARD");
  }
  startRoutine(teachAfter(quest.getDatabaseID()));
}

// A lesson locks all at once. The menu whose command has done the quest still has to do its work.
Routine<> QuestMenuManager::teachAfter(std::int32_t quest) {
  co_await nextFrame();
  launchTutorials([quest](std::int32_t id) { return id == quest; });
}

void QuestMenuManager::launchTutorials(std::function<bool(std::int32_t quest)> isMeant) {
  for (const QuestTriggeredTutorial& tutorial : questTriggeredTutorials_) {
    if (isMeant(tutorial.quest) && TutorialPort::current().LaunchTutorial(tutorial.set)) return;
  }
}

// Commands run again on what the server has confirmed, and tell of it once more.
void QuestMenuManager::achievementDone(const Quest& achievement, const QuestGoal* goal) {
  if (!achievement.IsDone() || !achievementIds_.insert(achievement.getDatabaseID()).second) return;
  if (isVisible(achievement)) tellDone(achievement, goal);
}

// One at a time: several that are done together all wait in the list. A goal without words is done quietly.
void QuestMenuManager::tellDone(const Quest& quest, const QuestGoal* goal) {
  isSomethingDone_ = true;
  showBadges();
  if (!goal || goal->Description().empty()) return;
  if (UIManager::Instance()->hud->featureButton(HudFeature::goals).isActive() && !notification_.running()) {
    notification_ = startRoutine(showNotification(titleOf(*quest.data)));
  }
}

// Once for all that come together, and after what the last one has brought.
Routine<> QuestMenuManager::soundNewQuest() {
  co_await seconds(0.4);
  AudioManager::PlaySound(AllData::Instance()->menuData.SoundNewQuest, AudioManager::SoundContext::ANY);
}

Routine<> QuestMenuManager::showNotification(std::string title) {
  co_await seconds(0.5);
  questName_->setText(title);
  questNotification_->playForward();
  AudioManager::PlaySound(AllData::Instance()->menuData.SoundQuestComplete, AudioManager::SoundContext::ANY);
  co_await seconds(2);
  questNotification_->playBackward();
}

}  // namespace quav
