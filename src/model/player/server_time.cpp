#include "model/player/server_time.h"

#include "base/numbers.h"
#include "model/rules/versions.h"

namespace quav {
namespace {

// The hour at which the day turns, in UTC.
std::int64_t dayOffset() { return (getClientVersion() >= clientSince::laterDay ? 15 : 12) * millisPerHour; }

// The first Sunday after 1970 began.
constexpr std::int64_t firstSunday = 10 * millisPerDay;

}  // namespace

std::int64_t ServerTime::elapsedTime(ServerTime later) const { return wrappingSubtract(later.t, t); }
std::int64_t ServerTime::elapsedSeconds(ServerTime later) const {
  return elapsedTime(later) / millisPerSecond;
}

void ServerTime::addTime(std::int64_t millis) { t = wrappingAdd(t, millis); }
void ServerTime::internalSetTime(double millis) { t = truncateTo<std::int64_t>(millis); }
void ServerTime::internalSetSeconds(std::int64_t seconds) { t = wrappingMultiply(seconds, millisPerSecond); }
ServerTime ServerTime::nextDay() const {
  const std::int64_t offset = dayOffset();
  const std::int64_t day = wrappingSubtract(t, offset) / millisPerDay * millisPerDay;
  return ServerTime(wrappingAdd(day, offset + millisPerDay));
}

ServerTime ServerTime::startOfWeek() const {
  const std::int64_t offset = firstSunday + dayOffset();
  return ServerTime(wrappingAdd(wrappingSubtract(t, offset) / millisPerWeek * millisPerWeek, offset));
}

ServerTime ServerTime::nextTimeframe(std::int64_t roundValue, std::int64_t offset) const {
  if (roundValue == 0) return ServerTime(offset);
  return ServerTime(wrappingAdd(
      t, wrappingSubtract(roundValue, guardedRemainder(wrappingSubtract(t, offset), roundValue))));
}

void ServerTime::write2ints(std::span<std::int32_t> two) const {
  if (two.size() < 2) throw RangeError("a time takes two numbers");
  two[0] = static_cast<std::int32_t>(t >> 32);
  two[1] = static_cast<std::int32_t>(t);
}

void ServerTime::read2ints(std::span<const std::int32_t> two) {
  if (two.size() < 2) throw RangeError("a time takes two numbers");
  t = static_cast<std::int64_t>(two[0]) << 32 | static_cast<std::uint32_t>(two[1]);
}

}  // namespace quav
