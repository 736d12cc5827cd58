#include "client/neighbours/made_up_airships.h"

#include <set>

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/neighbours/made_up_quests.h"
#include "client/neighbours/neighbours.h"
#include "commands/orders/helping.h"
#include "foundation/singletons/per_engine.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rng.h"
#include "model/rules/entities.h"
#include "model/rules/market/player_market.h"
#include "model/rules/orders.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_manager_base.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"

namespace quav {
namespace {

constexpr std::int64_t stay = 18 * millisPerHour;  // of an airship at the dock

// The parts that the player has brought.
std::set<std::int32_t>& broughtParts() {
  static auto& parts = *new PerEngine<std::set<std::int32_t>>;
  return *parts;
}

ServerTime arrivalBefore(ServerTime now) { return ServerTime(now.getLong() / stay * stay); }

OrderMap orderOf(const Neighbour& neighbour, std::int32_t airshipId, ServerTime now) {
  const EntityStatic* airship = tuning().boat;
  if (!airship || neighbour.level < airship->level) return {};
  const ServerTime arrival = arrivalBefore(now);
  RNG dice = RNG::create(cut32(arrival.getLong() / stay * 1000 + neighbour.likes));
  return makeAirshipOrder(neighbour.level, airshipId, arrival, dice);
}

MarketListing requestFor(const Quest& part) {
  const QuestGoal& goal = part.data->goals.goals.front();
  MarketListing request{part.getDatabaseID(), cut32(goal.value), cut32(goal.count.count), 0, 0};
  for (const InventoryEntityPtr& reward : part.data->rewards) {
    if (isXP(*reward)) request.price += cut32(reward->count);
  }
  return request;
}

}  // namespace

// --- theirs

void loadAirshipOf(const Neighbour& neighbour, PlayerState& home, ServerTime now) {
  for (const WorldEntityPtr& entity : home.getIslandItems(coreIslandId())) {
    const auto airship = std::dynamic_pointer_cast<Structure>(entity);
    if (!airship || !isBoat(*airship)) continue;
    const OrderMap order = orderOf(neighbour, airship->instanceId, now);
    if (order.empty()) continue;
    GameServerState::Instance().getQuestManager().boatOrderIsReady(home, *airship, arrivalBefore(now));
    registerDynamicQuests(home, order);
  }
}

void askForHelp(const Neighbour& neighbour, PlayerMarket& stall, ServerTime now) {
  constexpr std::int32_t whole = 0;
  for (const auto& [id, part] : orderOf(neighbour, whole, now)) {
    if (id == whole || std::ssize(stall.boatRequests) >= tuning().airshipMaxHelpRequests) continue;
    stall.boatRequests[id] = requestFor(*part);
    if (broughtParts().contains(id))
      stall.boatAssists[id] = {GameServerState::Instance().activePlayer->info.displayName, id, {}};
  }
}

bool takeHelp(const GameOrderHelpFriend& help, ServerTime now) {
  const Neighbour* neighbour = findNeighbour(help.user);
  if (!neighbour) return false;
  PlayerMarket stall;
  askForHelp(*neighbour, stall, now);
  const auto wanted = stall.boatRequests.find(help.slot);
  const bool isWanted = wanted != stall.boatRequests.end() &&
                        wanted->second.isSameAs({help.slot, help.item, help.count, help.price, 0});
  return isWanted && broughtParts().insert(help.slot).second;
}

// --- the player's

void helpWithAirship(const PlayerState& player, PlayerMarket& stall, ServerTime now) {
  for (const auto& [id, request] : stall.boatRequests) {
    const QuestPtr part = getOrder(player, id);
    if (!part || stall.boatAssists.contains(id)) continue;
    // Nobody comes by at once, and not all together.
    const auto chance = static_cast<std::uint32_t>(id);
    const std::int64_t minutes = 20 + chance % 100;
    if (part->timer.start.elapsedTime(now) < minutes * millisPerMinute) continue;
    stall.boatAssists[id] = {neighbours()[chance % neighbours().size()].name, id, {}};
  }
}

}  // namespace quav
