#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace quav {

class InventoryEntity;
class PlayerState;
class Quest;
class ServerTime;
class WorldEntity;
using InventoryEntityList = std::vector<std::shared_ptr<InventoryEntity>>;

// What orders take, and what comes of them. An order stands under the instance id of who wants it; the parts
// of the airship's order are orders of their own, under negative ids, and nobody in particular wants them.

// None when there is no such order, or whoever wanted it is gone.
std::shared_ptr<Quest> findOrder(const PlayerState& player, std::int32_t orderId);

// --- the items that one wants. Nothing once it is done, and nothing while a part of it is open.
InventoryEntityList orderCost(const Quest& order);
InventoryEntityList missingOrderItems(const PlayerState& player, const Quest& order);

// --- completing one. `requester` is none for a part.
// Meets its goals and gives the items that it wanted, which the caller takes from the player. Nobody pays for
// a part that a friend has filled.
InventoryEntityList completeQuest(PlayerState& player, const std::shared_ptr<Quest>& order,
                                  const WorldEntity* requester, bool payCosts, ServerTime when);
// Whoever wanted it grows, and wants something new.
void processRewards(PlayerState& player, const InventoryEntityList& rewards, WorldEntity* requester,
                    ServerTime when);

}  // namespace quav
