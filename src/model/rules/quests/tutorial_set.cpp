#include "model/rules/quests/tutorial_set.h"

#include "model/game/game_server_state_base.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager_base.h"

namespace quav {

void TutorialStatic::describe(TypeBuilder<TutorialStatic>& type) {
  type.fields<&TutorialStatic::name, &TutorialStatic::step, &TutorialStatic::quest, &TutorialStatic::entities,
              &TutorialStatic::isLow, &TutorialStatic::banner, &TutorialStatic::popup>();
}

bool TutorialStatic::isOpen() const {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  PlayerState& player = *game.activePlayer;
  const QuestManagerBase& quests = game.getQuestManager();
  return quest != 0 && quests.isQuestActive(player, quest) && !quests.isQuestCollected(player, quest);
}

void TutorialSet::describe(TypeBuilder<TutorialSet>& type) {
  type.base<Asset>();
  type.fields<&TutorialSet::steps, &TutorialSet::endQuest>();
}

bool TutorialSet::IsComplete() const {
  const GameServerStateBase& game = GameServerStateBase::Instance();
  if (endQuest != 0) return game.getQuestManager().isQuestCollected(*game.activePlayer, endQuest);
  return FindNextTutorialQuest() == 0;
}

std::int32_t TutorialSet::FindNextTutorialQuest() const {
  const auto next = std::ranges::find_if(steps, &TutorialStatic::isOpen);
  return next == steps.end() ? 0 : next->quest;
}

std::size_t TutorialSet::nextStep(std::size_t from) const {
  std::size_t resume = from;
  for (std::size_t i = from; i < steps.size(); ++i) {
    if (steps[i].isOpen()) return resume;
    if (steps[i].quest != 0) resume = i + 1;
  }
  return none;
}

}  // namespace quav
