#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/routine.h"

namespace quav {

class IslandStatic;
class Monster;

// Who of the home island may live there, those in storage included. Who has grown most comes first.
std::vector<std::shared_ptr<Monster>> travellersTo(const IslandStatic& island);
// Why none of them can hop there yet, and who is nearest to it; empty when somebody can.
std::string whyNobodyHops(const IslandStatic& island);

// Whether the island is open to the player. One that is not theirs yet becomes so: they are asked where that
// costs something, and told where it cannot be.
Routine<bool> openIsland(std::int32_t islandId);

// Takes the player to an island that is open to them, behind a transition. During a trip there is no other
// one, and fingers stay off until it is over, however it ends.
void travelTo(std::int32_t islandId, bool showContextAfter = true, std::function<void()> arrived = {});

}  // namespace quav
