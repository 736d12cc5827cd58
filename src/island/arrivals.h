#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/event.h"
#include "engine/scene/routine.h"

namespace quav {

class EntityStatic;
class Grid;

// What the player brings along and places by hand once an island is shown.
class Arrivals : public Tracked {
 public:
  ~Arrivals();

  // From a letter, which is opened again afterwards.
  void BeginPlaceGiftOnIsland(const std::string& mailId, const std::string& attachmentId,
                              std::int32_t entryId, std::int32_t islandId);
  // From the star chart, on this island. A bought one costs diamonds once it has its place.
  void PlaceStarPrize(std::int32_t boardId, std::int32_t slot, const EntityStatic& prize, bool isBought);

  void TeleportMonster(std::int32_t teleporterId, std::int32_t monsterId, std::int32_t islandId);
  bool TeleportingMonster() const { return journey_.running() || arrival_.running(); }
  Event<> Arrived;  // a monster, or the player has given up

 private:
  Routine<> travel(std::int32_t islandId, std::function<Routine<>(Ref<Grid>)> place);
  RoutineHandle journey_, arrival_;
};

}  // namespace quav
