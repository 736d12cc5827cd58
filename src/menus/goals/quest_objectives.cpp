#include "menus/goals/quest_objectives.h"

#include <algorithm>
#include <charconv>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/rules/quests/quest_log.h"
#include "model/rules/quests/quest_static.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

const GameStaticState& catalogue() { return *GameServerState::Instance().getStaticData(); }

// The server may leave out the texts of daily quests.
QuestGoal withDescription(const QuestGoal& goal) {
  QuestGoal described = goal;
  const DailyQuestStaticState& daily = *catalogue().dailyStaticState;
  const auto event = std::ranges::find(daily.events, static_cast<std::int32_t>(goal.eventName));
  const auto place = static_cast<std::size_t>(event - daily.events.begin());
  if (goal.isEvent() && goal.description.empty() && place < daily.descriptions.size()) {
    described.description = daily.descriptions[place];
  }
  return described;
}

// Items stand in a description by their ids, such as {50}.
void nameItems(std::string& text) {
  for (std::size_t at = text.find('{'); at != text.npos; at = text.find('{', at)) {
    const std::size_t end = text.find('}', ++at);
    if (end == text.npos) return;
    std::int32_t id = 0;
    const char* last = text.data() + end;
    const auto [rest, error] = std::from_chars(text.data() + at, last, id);
    if (error != std::errc() || rest != last || id < 0) continue;
    const EntityStatic* item = catalogue().getItemByID(id);
    const std::string name = item ? nameOf(*item) : "?";
    text.replace(at - 1, end - at + 2, name);
    at += name.size() - 1;
  }
}

std::string textOf(const QuestGoal& goal, const QuestLog* log) {
  std::string text = filled(withDescription(goal).Description(),
                            {{"{total}", groupedNumber(progressOf(goal, log).reached)}});
  nameItems(text);
  return text;
}

// Parts are added to a log when something happens to them.
const QuestLog* partOf(const QuestLog* log, std::size_t index) {
  static const QuestLog untouched;
  if (!log || log->result) return nullptr;
  return index < log->goals.size() ? &log->goals[index] : &untouched;
}

}  // namespace

std::string titleOf(const QuestStatic& quest) {
  return Localize_Get(quest.Title().empty() ? catalogue().dailyStaticState->dailyQuestTitle : quest.Title());
}

const EntityStatic* subjectOf(const QuestGoal& goal) {
  if (goal.isEvent()) return goal.countable();
  return goal.goals.empty() ? nullptr : subjectOf(goal.goals.front());
}

GoalProgress progressOf(const QuestGoal& goal, const QuestLog* log) {
  if (goal.goals.size() == 1 && goal.count.count < 2) return progressOf(goal.goals[0], partOf(log, 0));
  const std::int64_t wanted = std::max<std::int64_t>(goal.count.count, 1);
  if (!log || log->result) return {wanted, wanted};
  std::int64_t reached = log->count;
  if (goal.count.type == QuestGoal::CounterType::Unique) reached = std::ssize(log->uniques);
  if (const EntityStatic* item = goal.countable(); item && goal.count.type == QuestGoal::CounterType::Collect)
    reached = item->getCount();
  return {std::clamp<std::int64_t>(reached, 0, wanted), wanted};
}

void showObjectives(Layout& list, const Template& line, const QuestStatic& quest, const QuestLog* log,
                    JoinedParts joined) {
  list.clear();
  const auto add = [&](const std::string& text, const QuestLog* progress) {
    const SceneObject& added = line.copy(list.scene(), &list.object());
    added.find("Text")->require<Label>().setText(text);
    added.find("Box/Tick")->setActive(!progress || progress->result);
  };
  const QuestGoal& whole = quest.goals;
  bool isTold = false;
  const bool areJoined = whole.goalType == QuestGoal::GoalType::BooleanAND;
  if (!whole.isEvent() && (!areJoined || joined == JoinedParts::standAlone)) {
    for (std::size_t i = 0; i < whole.goals.size(); ++i) {
      // That a structure is there in which something has to be made is told where there is room for all.
      const bool isAside =
          whole.goals[i].eventName == QuestEventName::STRUCTURE_OWNED && joined == JoinedParts::shareALine;
      const QuestLog* progress = partOf(log, i);
      const std::string text = isAside ? "" : textOf(whole.goals[i], progress);
      if (text.empty()) continue;
      add(text, progress);
      isTold = true;
    }
  }
  if (!isTold) {
    const std::string text = textOf(whole, log);
    add(text.empty() ? Localize_Get(quest.description) : text, log);
  }
  list.reposition();
}

}  // namespace quav
