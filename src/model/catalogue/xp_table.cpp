#include "model/catalogue/xp_table.h"

#include <cmath>

#include "base/numbers.h"

namespace quav {
namespace {

constexpr double thousandths = 1000;

template <class T>
T wholeNumber(double value) {
  return std::isinf(value) ? std::numeric_limits<T>::min() : truncateTo<T>(value);
}

}  // namespace

std::shared_ptr<XPTable> XPTable::Create(int dataFormat, const JsonObject& json) {
  return createFromJson<XPTable>(dataFormat, json);
}

void XPTable::jsonKeys(JsonKeys& json) {
  json.key("staticId", databaseId);
  json.key("offset", offset);
  json.key("exponent", exponent);
  json.key("base", exponentBase, 1000);
  json.key("scale", scale);
  if (json.writing() && !overrideValues.empty()) {
    JsonArrayBuilder pairs;
    for (const auto& [level, value] : overrideValues) pairs.add(JsonArrayBuilder().add(level).add(value));
    json.writing()->add("override", pairs);
  }
  if (json.reading() && json.reading()->containsKey("override")) {
    const JsonArray pairs = json.reading()->getJsonArray("override");
    for (const JsonArray& pair : pairs.arrays()) {
      overrideValues[pair.getInt(0)] = pair.getInt(1);
    }
  }
}

double XPTable::tableValue(std::int32_t level) const {
  const std::int32_t* own = overrideValues.find(level);
  return own ? *own / thousandths : tableDouble(level);
}

double XPTable::tableDouble(double level) const {
  const double power = std::pow(level, exponent / thousandths - 1.0);
  const double growth = std::pow(exponentBase / thousandths, level);
  return scale / thousandths * (offset / thousandths + level) * power * growth;
}

std::int32_t XPTable::tableInt(std::int32_t level) const {
  return wholeNumber<std::int32_t>(tableValue(level) + 0x1p-26);
}
std::int64_t XPTable::tableLong(std::int32_t level) const {
  return wholeNumber<std::int64_t>(tableValue(level) + 0x1p-26);
}

std::int32_t XPTable::tableIntSum(std::int32_t level, std::int32_t starting) const {
  std::int32_t sum = 0;
  for (std::int32_t i = starting; i < level; ++i) sum = wrappingAdd(sum, tableInt(i));
  return sum;
}

std::int32_t XPTable::tableValueAsPercent(std::int32_t level) const {
  return wholeNumber<std::int32_t>(tableValue(level) * 100.0 + 0.5);
}

}  // namespace quav
