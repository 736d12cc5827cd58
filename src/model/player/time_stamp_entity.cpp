#include "model/player/time_stamp_entity.h"

#include "model/catalogue/time_stamp_static.h"

namespace quav {

TimeStampEntityList JsonForm<TimeStampEntityList>::read(const JsonObject& from, const char* name, int) {
  TimeStampEntityList list;
  const JsonArray array = from.getJsonArray(name);
  for (std::int32_t i = 0, count = array.size(); i < count; ++i) {
    const JsonArray pair = array.getJsonArray(i);
    list.emplace_back(pair.getInt(0), ServerTime(pair.getJsonNumber(1).longValue()));
  }
  return list;
}

void JsonForm<TimeStampEntityList>::write(JsonObjectBuilder& to, const char* name,
                                          const TimeStampEntityList& list) {
  JsonArrayBuilder array;
  for (const TimeStampEntity& one : list) {
    array.add(JsonArrayBuilder().add(one.getDatabaseID()).add(one.getTime().getLong()));
  }
  to.add(name, array);
}

}  // namespace quav
