#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace quav {

class EntityStatic;

// What the makers of the game give themselves to see it at once, whatever it costs and whoever may have it.
// Only on a device that keeps the player alone, since a server would take it back. All of them throw Error
// with what stands in the way, and then nothing has changed.

bool canBeGiven(const EntityStatic& entry);

// By its name in the catalogue or on the screen, upper or lower case alike, or by its id.
const EntityStatic& findThing(std::string_view name);

// Items come into the vault, everything else onto the island, near to where the player looks.
void give(const EntityStatic& entry, std::int32_t count = 1);
void giveLevel();
void giveLetters(std::int32_t count);

}  // namespace quav
