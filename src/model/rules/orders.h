#pragma once

#include <cstdint>
#include <map>
#include <memory>

namespace quav {

class Monster;
class PlayerState;
class Quest;
class ServerTime;
class Structure;
class WorldEntity;
using OrderMap = std::map<std::int32_t, std::shared_ptr<Quest>>;

// What monsters, structures and the airship want. An order stands under the instance id of who wants it; none
// when there is none.

std::shared_ptr<Quest> getOrder(const PlayerState& player, std::int32_t orderId);
std::shared_ptr<Quest> getOrder(std::int32_t orderId);       // of the active player
std::shared_ptr<Quest> getOrder(const WorldEntity& entity);  // the same

// --- of whom the screens show
std::shared_ptr<Quest> getUIOrder(const WorldEntity& entity);
std::shared_ptr<Quest> getUIDynamicQuest(std::int32_t questId);  // such as a part of the airship's order

void registerDynamicQuests(PlayerState& player, const OrderMap& orders);
// Draws a new one, which takes the place of the old one.
void giveNextOrder(PlayerState& player, const Monster& monster, std::int32_t islandId);
void giveNextOrder(PlayerState& player, const Structure& structure, std::int32_t islandId);

// --- the airship; where it is stands first among the numbers that its queue keeps
constexpr std::int32_t airshipDocked = 1, airshipAway = 2;
// It drops its order with all parts of it, and docks until the next one.
void dockAirship(PlayerState& player, Structure& airship, ServerTime when);

}  // namespace quav
