#pragma once

#include "model/catalogue/db_ref.h"
#include "model/player/server_time.h"

namespace quav {

// A time that is kept for a player, under one of the catalogue's time stamps.
class TimeStampEntity {
 public:
  TimeStampEntity(std::int32_t staticItemId, ServerTime time) : staticData(staticItemId), time(time) {}

  std::int32_t getDatabaseID() const { return staticData.Id(); }

  TimeStampStaticDbRef staticData;
  ServerTime time;
};

using TimeStampEntityList = std::vector<TimeStampEntity>;

// They stand in JSON as pairs: [[id, time], ...].
template <>
struct JsonForm<TimeStampEntity> {
  static TimeStampEntity read(const Value& stored, int) {
    const JsonArray pair(stored);
    return {pair.getInt(0), ServerTime(pair.getJsonNumber(1).longValue())};
  }
  static Value write(const TimeStampEntity& one) { return List{one.getDatabaseID(), one.time.getLong()}; }
};

}  // namespace quav
