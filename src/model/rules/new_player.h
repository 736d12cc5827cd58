#pragma once

#include <memory>

namespace quav {

class GridStatic;
class Island;
class IslandStatic;
class PlayerState;
class ServerTime;

// What everybody starts with.

void setupServerStateForNewPlayer(const std::shared_ptr<PlayerState>& player);
// What stands there from the start can then grow like what is bought.
void giveUpgradeOrders(const std::shared_ptr<PlayerState>& player);
void createInitialGrid(PlayerState& player, Island& island, const IslandStatic& islandStatic,
                       const GridStatic& grid, ServerTime when);

}  // namespace quav
