#pragma once

#include "base/ordered_map.h"
#include "engine/assets/asset.h"
#include "foundation/collections/database_id_holder.h"
#include "model/json_keys.h"

namespace quav {

// A curve over levels, for experience and for every other number that grows with them:
//   scale × (offset + level) × level^(exponent - 1) × base^level
// Single levels can have a value of their own.
class XPTable : public Asset, public DatabaseIDHolder {
 public:
  static std::shared_ptr<XPTable> Create(int dataFormat, const JsonObject& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }
  void jsonKeys(JsonKeys& json);

  std::int32_t getDatabaseID() const override { return databaseId; }
  void setDatabaseID(std::int32_t id) override { databaseId = id; }

  double tableValue(std::int32_t level) const;
  double tableDouble(double level) const;  // also between levels; knows none of the levels' own values
  // Whole numbers forgive an error just below one.
  std::int32_t tableInt(std::int32_t level) const;
  std::int64_t tableLong(std::int32_t level) const;
  std::int32_t tableIntSum(std::int32_t level,
                           std::int32_t starting) const;  // from `starting` to below `level`
  std::int32_t tableValueAsPercent(std::int32_t level) const;

  std::int32_t databaseId = 0;
  // All in thousandths.
  std::int32_t offset = 1000;
  std::int32_t exponent = 1500;
  std::int32_t exponentBase = 1000;
  std::int32_t scale = 1000000;
  OrderedMap<std::int32_t, std::int32_t> overrideValues;  // by level
};

}  // namespace quav
