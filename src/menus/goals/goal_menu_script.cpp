#include "menus/goals/goal_menu_script.h"

#include <algorithm>
#include <tuple>

#include "client/game_server_state.h"
#include "commands/quests/progress.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "island/game_state_manager.h"
#include "menus/goals/daily_goals.h"
#include "menus/goals/goal_list_entry.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager.h"
#include "model/rules/quests/quest_static.h"
#include "ui/actions/player_action.h"
#include "ui/choosing/long_list.h"
#include "ui/core/hud_port.h"

namespace quav {
namespace {

PlayerState& player() { return *GameServerState::Instance().activePlayer; }

// The last achievement of the chain that begins there, once all of it has been collected.
const QuestStatic* finishedChain(const QuestStatic& first, std::size_t longest) {
  const QuestStatic* last = &first;
  const auto isCollected = [](const QuestStatic* one) {
    return one && QuestManager::Instance().isQuestCollected(player(), one->databaseId);
  };
  for (std::size_t i = 0; i < longest && isCollected(last); ++i) {
    if (last->next.empty()) return last;
    const auto next = std::ranges::find_if(last->next, isCollected);
    if (next == last->next.end()) return nullptr;
    last = *next;
  }
  return nullptr;
}

}  // namespace

std::vector<QuestPtr> goalsInOrder(std::vector<QuestPtr> quests) {
  std::erase_if(quests, [](const QuestPtr& quest) {
    return !quest->data || !quest->data->hasProperty(QuestStatic::PROP_VISIBLE) ||
           quest->data->hasProperty(QuestStatic::PROP_DISABLED);
  });
  const auto hasNotBegun = [now = GameServerState::Instance().getTime()](const QuestPtr& quest) {
    return !quest->timer.isActiveAt(now);
  };
  std::ranges::stable_sort(quests, {}, [&](const QuestPtr& quest) {
    return std::tuple(!quest->IsDone(), !quest->isGenerated(), hasNotBegun(quest),
                      -static_cast<std::int64_t>(quest->data->sortPriority), quest->getDatabaseID());
  });
  const auto next = std::ranges::find_if(quests, hasNotBegun);
  if (next != quests.end()) quests.erase(std::remove_if(next + 1, quests.end(), hasNotBegun), quests.end());
  return quests;
}

void GoalMenuScript::describe(TypeBuilder<GoalMenuScript>& type) {
  using Menu = GoalMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::questsButton, &Menu::achievementsButton, &Menu::questGrid, &Menu::achievementGrid,
             &Menu::questPage_, &Menu::achievementPage_, &Menu::emptyNotice_,
             &Menu::achievementNotification_>();
  type.fields<&Menu::upgradeParticlesTemplate_>();
  type.operation("ViewQuests", &Menu::ViewQuests);
  type.operation("ViewAchievements", &Menu::ViewAchievements);
}

void GoalMenuScript::PlayParticle(const SceneObject& source) {
  if (!upgradeParticlesTemplate_) return;
  const Vec3 place = source.transform().worldPosition();
  upgradeParticlesTemplate_->copy(scene(), &object()).transform().setWorldPosition(place);
}

void GoalMenuScript::Init() {
  MenuScript::Init();
  ScaleToScreen();
  HudPort::current().Disable();
  QuestManager::Instance().DailyQuestsUpdated.subscribe(this, &GoalMenuScript::UpdateList);
  GameStateManager::Instance().PlayerStateSynced.subscribe(this, &GoalMenuScript::UpdateList);
  const auto somethingIsDone = [this](const QuestPtr&, const QuestGoal*) {
    if (!news_.running()) news_ = startRoutine(showWhatIsDone());
  };
  QuestManager::Instance().QuestUpdate.subscribe(this, somethingIsDone);
  QuestManager::Instance().AchievementUpdate.subscribe(this, somethingIsDone);
  ViewQuests();
}

void GoalMenuScript::Pop() {
  tellViewed();
  MenuScript::Pop();
  HudPort::current().Enable();
}

void GoalMenuScript::tellViewed() {
  std::vector<std::int32_t> viewed;
  for (const QuestPtr& quest : quests_) {
    if (quest->isNew) viewed.push_back(quest->getDatabaseID());
  }
  if (!viewed.empty()) act<GameQuestViewed>({.showsError = false}, viewed);
}

// --- the lists

void GoalMenuScript::view(Page page) {
  page_ = page;
  questsButton->setUsable(page != Page::quests, Change::atOnce);
  achievementsButton->setUsable(page != Page::achievements, Change::atOnce);
  questPage_->setActive(page == Page::quests);
  achievementPage_->setActive(page == Page::achievements);
  UpdateList();
  const auto rows = list().rows();
  for (int i = 0; i < std::ssize(rows); ++i) rows[i]->require<GoalListEntry>().dropIn(i);
}

// While the list is open. Each stays where it is, as a finger may be on its way there.
Routine<> GoalMenuScript::showWhatIsDone() {
  co_await nextFrame();  // by then the command that did it is through
  list().refill();
  markAchievements();
}

void GoalMenuScript::markAchievements() {
  achievementNotification_->setActive(
      page_ != Page::achievements &&
      std::ranges::any_of(goalsInOrder(player().activeAchievements), &Quest::IsDone));
}

void GoalMenuScript::LockAchievements() {
  ButtonColors colors = achievementsButton->colors();
  colors.disabled = Color(0.5f, 0.5f, 0.5f, 1);
  achievementsButton->setColors(colors);
  achievementsButton->setUsable(false, Change::atOnce);
}

void GoalMenuScript::UpdateList() {
  if (isClosing()) return;
  dropExpiredQuests();
  markAchievements();
  if (page_ == Page::quests) {
    quests_ = goalsInOrder(player().activeQuests);
    questGrid->show(static_cast<int>(quests_.size()), [this](SceneObject& row, int index) {
      row.require<QuestListEntryScript>().AddEntry(quests_[index]);
    });
    return emptyNotice_->setActive(quests_.empty());
  }
  emptyNotice_->setActive(false);
  achievements_.clear();
  for (const QuestPtr& achievement : goalsInOrder(player().activeAchievements))
    achievements_.push_back({achievement, nullptr});
  const auto& all = GameServerState::Instance().getStaticData()->achievements.GetList();
  for (const auto& first : all) {
    if (!first->hasProperty(QuestStatic::PROP_INITIAL)) continue;
    if (const QuestStatic* last = finishedChain(*first, all.size())) achievements_.push_back({nullptr, last});
  }
  achievementGrid->show(static_cast<int>(achievements_.size()), [this](SceneObject& row, int index) {
    const auto& [active, last] = achievements_[index];
    auto& entry = row.require<AchievementListEntry>();
    active ? entry.AddEntry(active) : entry.AddCompletedEntry(*last);
  });
}

}  // namespace quav
