#include "menus/goals/goal_list_entry.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/quests/collecting.h"
#include "commands/quests/daily.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/goals/goal_menu_script.h"
#include "menus/goals/quest_detail_script.h"
#include "menus/goals/quest_objectives.h"
#include "menus/goals/way_to_goal.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/entities/portrait_static.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/popups/confirmation_script.h"
#include "ui/widgets/small_widgets.h"

namespace quav {
namespace {

GameServerState& game() { return GameServerState::Instance(); }

// Portraits are given, but have no place among what is counted.
InventoryEntityList shownRewards(const QuestStatic& quest) {
  InventoryEntityList rewards = quest.rewards;
  std::erase_if(rewards, [](const InventoryEntityPtr& reward) {
    const EntityStatic* item = reward->entity;
    return !item || dynamic_cast<const PortraitStatic*>(item);
  });
  return rewards;
}

FontProperties lookOfCurrency(const EntityStatic& currency) {
  FontProperties look;
  look.useCustom = look.outline = true;
  look.colorType = FontProperties::ColorType::Gradient;
  const auto paint = [&look](Color top, Color bottom, Color edge) {
    look.gradientColorTop = top, look.gradientColorBot = bottom, look.outlineColor = edge;
  };
  const std::int32_t id = currency.getDatabaseID();
  if (id == CoinsID()) {
    paint({1, 0.9f, 0.08f}, {1, 0.61f, 0.11f}, {0.34f, 0.01f, 0.01f});
  } else if (id == DiamondsID()) {
    paint({0.07f, 1, 0.99f}, {0.12f, 0.78f, 1}, {0.05f, 0.19f, 0.5f});
  } else {
    paint({0.98f, 0.96f, 0.04f}, {0.45f, 0.82f, 0}, {0.01f, 0.29f, 0.06f});
  }
  return look;
}

}  // namespace

// --- GoalListEntry

void GoalListEntry::describe(TypeBuilder<GoalListEntry>& type) {
  using Entry = GoalListEntry;
  type.base<Component>();
  type.fields<&Entry::standardIcon_>();
  type.needs<&Entry::name_, &Entry::questIcon_, &Entry::backing_, &Entry::objectiveList_, &Entry::rewardList_,
             &Entry::animationRoot_, &Entry::collectRewardButton, &Entry::objectiveTemplate_,
             &Entry::rewardTemplate_>();
}

GoalMenuScript& GoalListEntry::menu() const { return *object().getInParents<GoalMenuScript>(); }

void GoalListEntry::show(const QuestStatic& definition) {
  object().setName(definition.Title());
  name_->setText(titleOf(definition));
  const EntityStatic* subject = subjectOf(definition.goals);
  if (!definition.IconRef.isNull() || !subject) {
    showPicture(*questIcon_, definition.IconRef);
    if (definition.IconRef.isNull()) questIcon_->setSprite(standardIcon_);
  } else {
    showPicture(*questIcon_, *subject);
  }
  const QuestLog log = quest ? quest->log.value_or(QuestLog()) : QuestLog();
  showObjectives(*objectiveList_, *objectiveTemplate_, definition, quest ? &log : nullptr);
  rewardList_->clear();
  showRewards(*rewardList_, *rewardTemplate_, shownRewards(definition));
}

void GoalListEntry::dropIn(int place) {
  constexpr double delayOfEach = 0.1;
  animationRoot_->delay = delayOfEach * place;
  animationRoot_->playFromStart();
}

// --- QuestListEntryScript

void QuestListEntryScript::describe(TypeBuilder<QuestListEntryScript>& type) {
  using Entry = QuestListEntryScript;
  type.base<GoalListEntry>();
  type.fields<&Entry::dailyBacking_>();
  type.needs<&Entry::newQuest_, &Entry::dailyCancelButton_, &Entry::dailyUnlock_, &Entry::timer_,
             &Entry::showMe_>();
  type.operation("CollectQuest", &Entry::CollectQuest);
  type.operation("ReplaceDailyQuest", &Entry::ReplaceDailyQuest);
  type.operation("ToggleDetails", &Entry::ToggleDetails);
  type.operation("ShowWay", &Entry::ShowWay);
}

void QuestListEntryScript::AddEntry(QuestPtr shown) {
  quest = std::move(shown);
  isOpen_ = quest->timer.isActiveAt(game().getTime());
  show(*quest->data);
  const bool isDone = quest->IsDone(), isDaily = quest->isGenerated(), isToCome = !isOpen_ && !isDone;
  backing_->setColor(isDone     ? completedBacking_
                     : isToCome ? lockedBacking_
                     : isDaily  ? dailyBacking_
                                : normalBacking_);
  if (isToCome) {
    objectiveList_->clear();
    rewardList_->clear();
  } else {
    tellAmounts();
  }
  name_->object().setActive(!isToCome || !isDaily);
  dailyUnlock_->setActive(isToCome && isDaily);
  const bool wasNew = newQuest_->activeSelf();  // while the list is open it is often filled anew
  newQuest_->setActive(isOpen_ && quest->isNew);
  if (newQuest_->activeSelf() && !wasNew) newQuest_->require<TweenScale>().playFromStart();
  dailyCancelButton_->setActive(isOpen_ && isDaily && !isDone);
  collectRewardButton->object().setActive(CanCollectQuest());
  showMe_->setActive(isOpen_ && !isDone && wayTo(*quest));
}

void QuestListEntryScript::tellAmounts() {
  const InventoryEntityList rewards = shownRewards(*quest->data);
  const auto amounts = rewardList_->object().allInChildren<Label>(Inactive::include);
  for (std::size_t i = 0; i < std::min(amounts.size(), rewards.size()); ++i) {
    const bool isCurrency = !rewards[i]->getInventoryVisible();
    amounts[i]->setText((isCurrency ? "+ " : "x ") + std::to_string(rewards[i]->count));
    if (isCurrency) ApplyProperties(lookOfCurrency(*rewards[i]->entity), *amounts[i]);
  }
}

// One of a later day says how long until it begins.
void QuestListEntryScript::OnFrame() {
  if (!quest) return;
  if (quest->timer.isActiveAt(game().getTime()) != isOpen_) return menu().UpdateList();
  const EventTimer wait({}, quest->timer.start);
  timer_->setText(dailyUnlock_->activeSelf() && wait.end.isValid() ? wait.TimeLeft() : "");
}

bool QuestListEntryScript::CanCollectQuest() const {
  return game().commandValidate(*game().command<GameQuestCollect>(quest->getDatabaseID())) ==
         ValidationCode::SUCCESS;
}

void QuestListEntryScript::CollectQuest() {
  const QuestPtr done = quest;
  const ActionOptions options{.source = &collectRewardButton->object(), .showsError = false};
  if (!act<GameQuestCollect>(options, done->getDatabaseID())) return;
  engine().pointer().endClick();  // the next goal comes into its place, with another button
  menu().PlayParticle(collectRewardButton->object());
  if (done->isGenerated()) act<GameRequestQuests>({.showsError = false}, false);
  menu().UpdateList();
}

Routine<> QuestListEntryScript::replace(QuestPtr unwanted) {
  const auto command = game().command<GameReplaceDailyQuest>(unwanted->getDatabaseID());
  const ValidationCode code = game().commandValidate(*command);
  if (code == ValidationCode::INSUFFICIENT_CURRENCY) {
    menu().CloseMenu();
    UIManager::Instance()->DisplayBuyCurrency("ERROR_INSUFFICIENT_CURRENCY", *command);
  }
  if (code != ValidationCode::SUCCESS) co_return;
  const InventoryEntityList costs = command->cost(*game().activePlayer);
  if (!costs.empty()) {
    const InventoryEntity price = *costs.front();
    const std::string question = VykLocalization::getString(
        "REPLACE_DAILY_QUEST_CONFIRMATION",
        {{"{COST}", std::to_string(price.count)}, {"{CURRENCY}", price.entity ? nameOf(*price.entity) : ""}});
    if (!co_await confirm(question)) co_return;
  }
  if (act<GameReplaceDailyQuest>({}, unwanted->getDatabaseID())) menu().UpdateList();
}

void QuestListEntryScript::ToggleDetails() {
  if (auto* details = UIManager::Instance()->PushMenu<QuestDetailScript>("menu_quest_details")) {
    details->Init(*quest);
  }
}

void QuestListEntryScript::ShowWay() {
  if (const auto go = wayTo(*quest)) go();
}

// --- AchievementListEntry

void AchievementListEntry::describe(TypeBuilder<AchievementListEntry>& type) {
  using Entry = AchievementListEntry;
  type.base<GoalListEntry>();
  type.needs<&Entry::progressBar_, &Entry::progressBarText_, &Entry::bronzeAward_, &Entry::silverAward_,
             &Entry::goldAward_, &Entry::currentGoalStar_>();
  type.operation("CollectAchievement", &Entry::CollectAchievement);
}

void AchievementListEntry::AddEntry(QuestPtr achievement) {
  quest = std::move(achievement);
  show(*quest->data);
  backing_->setColor(quest->IsDone() ? completedBacking_ : normalBacking_);
  collectRewardButton->object().setActive(quest->IsDone());
  showProgress(*quest->data);
  showStars(*quest->data);
}

void AchievementListEntry::AddCompletedEntry(const QuestStatic& last) {
  quest = nullptr;
  show(last);
  backing_->setColor(lockedBacking_);
  collectRewardButton->object().setActive(false);
  showProgress(last);
  showStars(last);
}

void AchievementListEntry::showProgress(const QuestStatic& definition) {
  const bool isOpen = quest && !quest->IsDone();
  progressBarText_->object().setActive(isOpen);
  progressBar_->object().setActive(isOpen);
  if (!isOpen) return;
  // These count on from what the achievement before them asked for.
  constexpr std::int32_t SILVER_COIN_ID = 138, GOLD_COIN_ID = 5;
  const std::int64_t before = definition.databaseId == SILVER_COIN_ID ? 250'000
                              : definition.databaseId == GOLD_COIN_ID ? 1'000'000
                                                                      : 0;
  const QuestLog log = quest->log.value_or(QuestLog());
  const auto [reached, wanted] = progressOf(definition.goals, &log);
  progressBar_->setValue(static_cast<float>(reached + before) / static_cast<float>(wanted + before));
  progressBarText_->setText(groupedNumber(reached + before) + " / " + groupedNumber(wanted + before));
}

// The last of a chain is gold, the one before silver, all others bronze.
void AchievementListEntry::showStars(const QuestStatic& definition) {
  const auto after = [](const QuestStatic* one) {
    return !one || one->next.empty() ? nullptr : one->next.front();
  };
  const QuestStatic* next = after(&definition);
  const Ref<SpriteWidget> stars[] = {bronzeAward_, silverAward_, goldAward_};
  const int rank = !next ? 2 : after(next) ? 0 : 1;
  const bool isDone = !quest || quest->IsDone();
  for (int i = 0; i < 3; ++i) stars[i]->object().setActive(i < rank || (i == rank && isDone));
  currentGoalStar_->object().setActive(!isDone);
  currentGoalStar_->setSprite(stars[rank]->sprite());
}

void AchievementListEntry::CollectAchievement() {
  const ActionOptions options{.source = &collectRewardButton->object(), .showsError = false};
  if (!act<GameAchievementCollect>(options, quest->getDatabaseID())) return;
  menu().PlayParticle(collectRewardButton->object());
  menu().UpdateList();
}

}  // namespace quav
