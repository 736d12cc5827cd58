#include "client/neighbours/made_up_quests.h"

#include <algorithm>
#include <utility>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "model/catalogue/daily_quest_static_state.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/prices.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int32_t mostAirshipParts = 6, mostOfOneItem = 8;

std::int32_t draw(RNG& dice, std::int32_t from, std::int32_t to) {
  return dice.rand(from, std::max(from, to) + 1);
}

std::shared_ptr<QuestStatic> newDefinition(RNG& dice) {
  const auto made = QuestStatic::Create();
  made->databaseId = -draw(dice, 1'000'000'000, 2'000'000'000);
  return made;
}

// Things that a player of this level can make, in any order.
GameStaticState::EntityList wantedItems(std::int32_t level, std::int32_t minLevel,
                                        const std::vector<EntityStaticDbRef>& excluded, RNG& dice) {
  const GameStaticState& catalogue = *GameServerState::Instance().staticData;
  auto items = GameStaticState::filterOrderFlag(
      GameStaticState::filterLevel(catalogue.itemsOfType(EntityType::GENERIC), minLevel, level), true);
  std::erase_if(items, [&](const EntityStatic* item) {
    return contains(excluded, item->getDatabaseID(), &EntityStaticDbRef::Id);
  });
  for (auto left = static_cast<std::int32_t>(items.size()); left > 1; --left) {
    std::swap(items[left - 1], items[dice.rand(left)]);
  }
  return items;
}

void reward(QuestStatic& quest, std::int64_t worth) {
  const auto add = [&](std::int32_t item, std::int64_t count) {
    quest.rewards.push_back(std::make_shared<InventoryEntity>(item, std::max<std::int64_t>(count, 1)));
  };
  add(XPID(), GetItemBaseXPForMonster(worth));
  add(CoinsID(), GetItemBaseCoinForMonster(worth));
}

}  // namespace

RNG diceFor(const PlayerState& player, ServerTime when) {
  RNG own = player.questRNG.value_or(player.myGlobalRNG);
  return RNG::create(own.rand() ^ static_cast<std::int32_t>(when.getLong() / millisPerSecond));
}

std::map<std::int32_t, QuestPtr> makeAirshipOrder(std::int32_t level, std::int32_t airshipId, ServerTime when,
                                                  RNG& dice) {
  std::map<std::int32_t, QuestPtr> orders;
  constexpr std::int32_t lately = 20;  // levels; a captain does not fly for three coconuts for ever
  const auto items = wantedItems(level, std::max(level - lately, 1), tuning().airshipexcludedItems, dice);
  const std::int32_t parts =
      std::min({draw(dice, 2, 3 + level / 5), mostAirshipParts, static_cast<std::int32_t>(items.size())});
  const auto whole = newDefinition(dice);
  whole->goals.goalType = QuestGoal::GoalType::CompleteAll;
  std::int64_t total = 0;
  for (std::int32_t i = 0; i < parts; ++i) {
    const std::int32_t item = items[i]->getDatabaseID(),
                       count = draw(dice, 1, std::min(1 + level / 2, mostOfOneItem));
    const std::int64_t worth = GetItemBaseCostForMonster(item, coreIslandId()) * count;
    total += worth;
    const auto part = newDefinition(dice);
    part->goals.goalType = QuestGoal::GoalType::BooleanAND;
    part->goals.goals.emplace_back(QuestEventName::BOAT_FEED, QuestGoal::OperatorType::OpEqual, item,
                                   QuestGoal::Counter{QuestGoal::CounterType::Count, count});
    reward(*part, worth);
    whole->goals.goals.emplace_back(QuestEventName::ORDER_PART, QuestGoal::OperatorType::OpEqual,
                                    part->databaseId, QuestGoal::Counter{});
    orders[part->databaseId] = Quest::Create(std::shared_ptr<const QuestStatic>(part));
  }
  reward(*whole, total / 2);
  if (parts > 0) orders[airshipId] = Quest::Create(std::shared_ptr<const QuestStatic>(whole));
  for (const auto& [id, order] : orders) order->timer.start = when;
  return orders;
}

std::vector<QuestPtr> makeDailyQuests(const PlayerState& player, std::int32_t count, ServerTime when,
                                      RNG& dice, std::int64_t pause) {
  const DailyQuestStaticState& daily = *GameServerState::Instance().staticData->dailyStaticState;
  // Who has come far no longer grows three coconuts for a few shells.
  const std::int32_t least = std::max(daily.minItemLevel, player.info.level / 2);
  auto items = wantedItems(player.info.level, least, daily.excludedItems, dice);
  // What another goal of the day asks for only when there is nothing else.
  std::ranges::stable_partition(items, [&player](const EntityStatic* item) {
    return std::ranges::none_of(player.activeQuests, [item](const QuestPtr& quest) {
      return quest->isGenerated() && quest->data && !quest->data->goals.goals.empty() &&
             quest->data->goals.goals.front().value == item->getDatabaseID();
    });
  });
  std::vector<QuestPtr> quests;
  for (std::int32_t i = 0; i < std::min(count, static_cast<std::int32_t>(items.size())); ++i) {
    const std::int32_t item = items[i]->getDatabaseID(), wanted = draw(dice, 2, 5);
    auto made = newDefinition(dice);
    while (player.getQuest(made->databaseId)) made = newDefinition(dice);  // a moment ago they fell alike
    made->title = items[i]->entityName;
    made->startTime = pause;
    made->endTime = std::max(when.elapsedSeconds(when.nextDay()) - pause, pause);
    made->goals.goalType = QuestGoal::GoalType::CompleteAll;
    QuestGoal& goal =
        made->goals.goals.emplace_back(QuestEventName::CRAFT_ITEM, QuestGoal::OperatorType::OpEqual, item,
                                       QuestGoal::Counter{QuestGoal::CounterType::Count, wanted});
    if (!daily.descriptions.empty()) goal.description = daily.descriptions.front();
    reward(*made, GetItemBaseCostForMonster(item, coreIslandId()) * wanted);
    quests.push_back(Quest::Create(std::shared_ptr<const QuestStatic>(made)));
  }
  return quests;
}

}  // namespace quav
