#include "client/neighbours/made_up_airships.h"

#include <algorithm>

#include "base/numbers.h"
#include "base/value.h"
#include "client/game_server_state.h"
#include "client/neighbours/made_up_quests.h"
#include "client/neighbours/neighbours.h"
#include "commands/orders/helping.h"
#include "engine/engine.h"
#include "engine/platform/platform.h"
#include "engine/platform/preferences.h"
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

ServerTime arrivalBefore(ServerTime now) { return ServerTime(now.getLong() / stay * stay); }

// What the player has brought to the airships that are at the dock now. It outlives the program: nobody is
// paid twice for a part because of a new start.
class BroughtParts {
 public:
  explicit BroughtParts(ServerTime now) : arrival_(arrivalBefore(now).getLong()) {
    if (kept_.get(since, std::int64_t{0}).integer() == arrival_) parts_ = kept_.get(parts, List()).list();
  }
  bool contains(std::int32_t part) const {
    return std::ranges::any_of(parts_,
                               [part](const Value& one) { return one.isNumber() && one.integer() == part; });
  }
  void add(std::int32_t part) {
    parts_.push_back(part);
    kept_.set(since, arrival_);
    kept_.set(parts, parts_);
  }

 private:
  static constexpr const char *since = "airships since", *parts = "parts for airships";

  Preferences& kept_ = Engine::current().platform().preferences();
  std::int64_t arrival_;
  List parts_;
};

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
  const BroughtParts brought(now);
  for (const auto& [id, part] : orderOf(neighbour, whole, now)) {
    if (id == whole || std::ssize(stall.boatRequests) >= tuning().airshipMaxHelpRequests) continue;
    stall.boatRequests[id] = requestFor(*part);
    if (brought.contains(id))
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
  BroughtParts brought(now);
  if (!isWanted || brought.contains(help.slot)) return false;
  brought.add(help.slot);
  return true;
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
