#pragma once

#include <span>

#include "model/player/server_time.h"

namespace quav {

// The clock of something that appears again and again, one at a time, until so many wait to be collected. Its
// owner keeps only the time, and makes it afresh for each question.
class LimitedCollectionTimer {
 public:
  LimitedCollectionTimer(std::int32_t maxCount, std::int32_t minSpawnTime, std::int32_t maxSpawnTime,
                         ServerTime start);
  void jsonKeys(JsonKeys& json) { json.key("limited_timer", timer); }

  // As two numbers among those of the owner; throws when there is no room for them.
  void write(std::span<std::int32_t> buffer) const { timer.write2ints(buffer); }
  void read(std::span<const std::int32_t> buffer) { timer.read2ints(buffer); }

  std::int32_t currentCount(ServerTime now) const;
  std::int64_t secondsToNextSpawn(ServerTime now) const;  // -1 while the most that can wait do
  void forceSpawn();                                      // one more at once
  bool collectOne(ServerTime now);                        // false when none waits

  ServerTime timer;
  std::int32_t maxCount;
  std::int32_t spawnSeconds;

 private:
  std::int32_t spawned(ServerTime now) const;  // without the limit
};

}  // namespace quav
