#include "model/rules/quests/quest_validation.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/game_server_state_base.h"
#include "model/game/player_scope.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "model/rules/versions.h"

namespace quav {

bool validateAchievements(const std::shared_ptr<PlayerState>& player) {
  const ActivePlayerScope scope(player);
  GameServerStateBase& game = GameServerStateBase::Instance();
  const GameStaticState& catalogue = *game.getStaticData();
  QuestManagerBase& quests = game.getQuestManager();
  const int version = getStaticDataVersion();
  bool hasChanged = false;
  if (version >= dataSince::removedAchievements) {
    hasChanged = std::erase_if(player->activeAchievements, [&](const QuestPtr& achievement) {
      if (catalogue.achievement(achievement->getDatabaseID())) return false;
      game.debugPrintWarningCommand(fmt::format("Achievement Nuker: {} => {} ({})",
                                                achievement->getDatabaseID(), player->info.userGameId,
                                                version));
      return true;
    });
  }
  std::vector<QuestPtr> added;
  for (const auto& achievement : catalogue.achievements.GetList()) {
    const std::int32_t id = achievement->getDatabaseID();
    if (!achievement->hasProperty(QuestStatic::PROP_INITIAL)) continue;
    if (achievement->isObsolete && version >= dataSince::obsoleteQuests) continue;  // nobody gets it any more
    if (quests.isAchievementActiveOrCompleted(*player, id)) continue;
    Log::warning("Adding new achievement ({}): {}", version, id);
    quests.addQuest(*player, added.emplace_back(Quest::Create(*achievement)), true);
  }
  if (!hasChanged && added.empty()) return false;
  quests.updateRetroactiveAchievements(*player, added);
  game.debugPrintWarningCommand(
      fmt::format("Have to reset achievements: {} ({})", player->info.userGameId, version));
  return true;
}

namespace {

// What is wrong with a player's quests.
class QuestRepair {
 public:
  QuestRepair(PlayerState& player, const GameStaticState& catalogue, int version)
      : player_(player), catalogue_(catalogue), version_(version) {}

  void check(const QuestStatic& definition) {
    const std::int32_t id = definition.getDatabaseID();
    const bool isCollected = contains(player_.collectedQuests, id);
    if (version_ >= dataSince::obsoleteQuests && definition.isObsolete) {
      if (isCollected) {
        completeReplacements(id);
      } else {
        removeActive(id);
      }
      return;
    }
    if (definition.hasProperty(QuestStatic::PROP_INITIAL)) {
      if (!isCollected && !isActive(id) && !contains(toAdd, &definition)) toAdd.push_back(&definition);
      return;
    }
    if (!isCollected) return;
    for (const QuestStatic* next : definition.next) {
      if (!next || contains(player_.collectedQuests, next->getDatabaseID()) ||
          isActive(next->getDatabaseID()))
        continue;
      if (!contains(toAdd, next)) toAdd.push_back(next);
    }
  }

  void findDead() {
    for (const QuestPtr& quest : player_.activeQuests) {
      if (!quest->isGenerated() && !catalogue_.quest(quest->getDatabaseID())) remove(quest);
    }
  }

  bool hasChanged = false;
  std::vector<QuestPtr> toRemove;
  std::vector<const QuestStatic*> toAdd;

 private:
  bool isActive(std::int32_t id) const {
    return std::ranges::any_of(player_.activeQuests,
                               [&](const QuestPtr& one) { return one->getDatabaseID() == id; });
  }
  void remove(const QuestPtr& quest) {
    if (!contains(toRemove, quest)) toRemove.push_back(quest);
  }
  void removeActive(std::int32_t id) {
    for (const QuestPtr& quest : player_.activeQuests) {
      if (quest->getDatabaseID() == id) remove(quest);
    }
  }

  // Whoever had collected an old quest has the ones that took its place behind him.
  void completeReplacements(std::int32_t obsoleteId) {
    const std::vector<ObsoleteQuestMap>& maps = tuning().obsoleteQuests;
    const auto map = std::find_if(maps.rbegin(), maps.rend(),
                                  [&](const ObsoleteQuestMap& one) { return one.obsolete == obsoleteId; });
    if (map == maps.rend()) return;
    for (const std::int32_t id : map->autoCompleteNew) {
      const QuestStatic* definition = catalogue_.quest(id);
      if (!definition || contains(player_.collectedQuests, id)) continue;
      player_.collectedQuests.push_back(id);
      std::erase(toAdd, definition);
      removeActive(id);
      hasChanged = true;
    }
  }

  PlayerState& player_;
  const GameStaticState& catalogue_;
  int version_;
};

}  // namespace

bool validateQuests(const std::shared_ptr<PlayerState>& player, ServerTime when) {
  const ActivePlayerScope scope(player);
  GameServerStateBase& game = GameServerStateBase::Instance();
  const GameStaticState& catalogue = *game.getStaticData();
  QuestManagerBase& quests = game.getQuestManager();
  const int version = getStaticDataVersion();
  QuestRepair repair(*player, catalogue, version);
  for (const auto& definition : catalogue.quests.GetList()) repair.check(*definition);
  repair.findDead();
  for (const QuestPtr& quest : repair.toRemove) {
    Log::warning("Remove dead quest ({}): {}", version, quest->getDatabaseID());
    quests.removeQuest(*player, quest);
  }
  for (const QuestStatic* definition : repair.toAdd) {
    Log::warning("Adding new quest ({}): {}", version, definition->getDatabaseID());
    const QuestPtr quest = Quest::Create(*definition);
    quests.addQuest(*player, quest, false);
    if (version >= dataSince::levelTold)
      quests.triggerEvent({QuestEventName::PLAYER_LEVEL, player->info.level}, *quest);
  }
  if (!repair.hasChanged && repair.toRemove.empty() && repair.toAdd.empty()) return false;
  quests.updateOwnedStructures(*player, when);
  return true;
}

}  // namespace quav
