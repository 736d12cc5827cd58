#include "model/player/entities/limited_collection_timer.h"

#include <algorithm>

#include "base/numbers.h"

namespace quav {

LimitedCollectionTimer::LimitedCollectionTimer(std::int32_t maxCount, std::int32_t minSpawnTime,
                                               std::int32_t maxSpawnTime, ServerTime start)
    : timer(start), maxCount(maxCount), spawnSeconds(wrappingAdd(minSpawnTime, maxSpawnTime) / 2) {}

std::int32_t LimitedCollectionTimer::spawned(ServerTime now) const {
  return cut32(guardedDivide(timer.elapsedSeconds(now), std::int64_t{spawnSeconds}));
}

std::int32_t LimitedCollectionTimer::currentCount(ServerTime now) const {
  return std::max(std::min(maxCount, spawned(now)), 0);
}

std::int64_t LimitedCollectionTimer::secondsToNextSpawn(ServerTime now) const {
  const std::int64_t before = spawned(now);
  return before < maxCount ? spawnSeconds * (before + 1) - timer.elapsedSeconds(now) : -1;
}

void LimitedCollectionTimer::forceSpawn() { timer.addTime(-spawnSeconds * millisPerSecond); }

bool LimitedCollectionTimer::collectOne(ServerTime now) {
  if (currentCount(now) == 0) return false;
  if (spawned(now) >= maxCount) {  // the time since the last one appeared does not count
    timer = now;
    timer.addTime(-std::int64_t{maxCount} * spawnSeconds * millisPerSecond);
  }
  timer.addSeconds(spawnSeconds);
  return true;
}

}  // namespace quav
