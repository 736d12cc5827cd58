#pragma once

#include <cstdint>
#include <map>
#include <memory>

namespace quav {

class PlayerState;
class Quest;
class WorldEntity;
using OrderMap = std::map<std::int32_t, std::shared_ptr<Quest>>;

// What monsters, structures and the airship want. An order stands under the instance id of who wants it; none
// when there is none.

std::shared_ptr<Quest> getOrder(const PlayerState& player, std::int32_t orderId);
std::shared_ptr<Quest> getOrder(std::int32_t orderId);         // of the active player
std::shared_ptr<Quest> getOrder(const WorldEntity& entity);    // the same
std::shared_ptr<Quest> getUIOrder(const WorldEntity& entity);  // of whom the screens show

void registerDynamicQuests(PlayerState& player, const OrderMap& orders);

}  // namespace quav
