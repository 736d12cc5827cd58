#pragma once

#include <compare>
#include <cstdint>
#include <span>

#include "model/byte_buf.h"
#include "model/json_keys.h"

namespace quav {

constexpr std::int64_t millisPerSecond = 1000;
constexpr std::int64_t millisPerMinute = 60 * millisPerSecond;
constexpr std::int64_t millisPerHour = 60 * millisPerMinute;
constexpr std::int64_t millisPerDay = 24 * millisPerHour;
constexpr std::int64_t millisPerWeek = 7 * millisPerDay;

// A moment: milliseconds since 1970 in UTC. Zero means that there is none.
class ServerTime {
 public:
  static constexpr const char* TIME_KEY = "time";
  static constexpr ServerTime InvalidTime() { return {}; }

  constexpr ServerTime() = default;
  constexpr explicit ServerTime(std::int64_t millis) : t(millis) {}
  ServerTime(const char* key, const JsonObject& json) : t(json.getJsonNumber(key).longValue()) {}
  JsonObjectBuilder& SaveToJson(const char* key, JsonObjectBuilder& builder) const {
    return builder.add(key, t);
  }

  constexpr std::int64_t getLong() const { return t; }
  constexpr bool isValid() const { return t != 0; }
  constexpr bool isAfter(ServerTime a) const { return t > a.t; }
  constexpr bool isEqualOrAfter(ServerTime a) const { return t >= a.t; }
  constexpr bool isUntil(ServerTime b) const { return t <= b.t; }
  constexpr bool isAfterAUntilB(ServerTime a, ServerTime b) const { return isAfter(a) && isUntil(b); }
  friend constexpr bool operator==(ServerTime, ServerTime) = default;

  std::int64_t elapsedTime(ServerTime later) const;     // in milliseconds
  std::int64_t elapsedSeconds(ServerTime later) const;  // whole ones

  void addTime(std::int64_t millis);
  void addTime(ServerTime other) { addTime(other.t); }
  void addSeconds(std::int32_t count) { addTime(count * millisPerSecond); }
  void addMinutes(std::int32_t count) { addTime(count * millisPerMinute); }
  void addHours(std::int32_t count) { addTime(count * millisPerHour); }
  void addDays(std::int32_t count) { addTime(count * millisPerDay); }
  void internalSetTime(std::int64_t millis) { t = millis; }
  void internalSetTime(double millis);
  void internalSetSeconds(std::int64_t seconds);

  // Days turn at the hour when the daily rewards reset, which moved with one client version; weeks on
  // Sundays.
  ServerTime nextDay() const;
  ServerTime startOfWeek() const;
  // The next point of a grid of times, strictly later than this one.
  ServerTime nextTimeframe(std::int64_t roundValue, std::int64_t offset) const;

  void write(IByteBuf& buffer) const { buffer.writeLong(t); }
  void read(IByteBuf& buffer) { t = buffer.readLong(); }
  void write2ints(std::span<std::int32_t> two) const;
  void read2ints(std::span<const std::int32_t> two);

 private:
  std::int64_t t = 0;
};

template <>
struct JsonForm<ServerTime> {
  static ServerTime read(const Value& stored, int) { return ServerTime(JsonNumber(stored).longValue()); }
  static Value write(ServerTime value) { return value.getLong(); }
};

}  // namespace quav
