#pragma once

#include <cstdint>
#include <vector>

namespace quav {

class EntityStatic;
class PlayerState;
class QuestEvent;
using QuestEventBatch = std::vector<QuestEvent>;

// What quests hear when something new comes to an island. Nothing for what cannot be placed.
QuestEventBatch arrivalEvents(const EntityStatic& entry, std::int32_t islandId);
// Of a monster that hatches, with its genes as well.
QuestEventBatch hatchEvents(const EntityStatic& monster, std::int32_t islandId);
// How many of a structure the player has now that it is placed. Nothing for anything else.
QuestEventBatch ownedStructureEvents(const PlayerState& player, const EntityStatic& entry);

}  // namespace quav
