#pragma once

#include "model/catalogue/db_ref.h"
#include "model/player/server_time.h"

namespace quav {

// A time that is kept for a player, under one of the catalogue's time stamps.
class TimeStampEntity {
 public:
  TimeStampEntity(std::int32_t staticItemId, ServerTime time) : staticData(staticItemId), time(time) {}

  std::int32_t getDatabaseID() const { return staticData.Id(); }
  const TimeStampStatic* getStaticData() const { return staticData.Object(); }
  ServerTime getTime() const { return time; }
  void setTime(ServerTime newTime) { time = newTime; }

  TimeStampStaticDbRef staticData;

 private:
  ServerTime time;
};

using TimeStampEntityList = std::vector<TimeStampEntity>;

// They stand in JSON as pairs: [[id, time], ...].
template <>
struct JsonForm<TimeStampEntityList> {
  static TimeStampEntityList read(const JsonObject& from, const char* name, int dataFormat);
  static void write(JsonObjectBuilder& to, const char* name, const TimeStampEntityList& list);
};

}  // namespace quav
