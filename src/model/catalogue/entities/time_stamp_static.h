#pragma once

#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "model/json_keys.h"

namespace quav {

// A kind of time that is kept for a player. All that it is, is its id.
class TimeStampStatic : public Asset, public DatabaseIDHolder {
 public:
  explicit TimeStampStatic(std::int32_t id = 0) : databaseId(id) {}
  static std::shared_ptr<TimeStampStatic> Create(int dataFormat, const JsonObject& json) {
    return createFromJson<TimeStampStatic>(dataFormat, json);
  }
  JsonObjectBuilder toJsonObjectBuilder() const { return recordBuilder(*this); }
  JsonObject toJson() const { return toJsonObjectBuilder().build(); }
  void jsonKeys(JsonKeys& json) { json.key("database_id", databaseId); }

  std::int32_t getDatabaseID() const override { return databaseId; }
  void setDatabaseID(std::int32_t id) override { databaseId = id; }

  std::int32_t databaseId;
};

}  // namespace quav
