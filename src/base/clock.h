#pragma once

#include <cstdint>

namespace quav {

// Where time comes from. Passed in wherever time matters, so that a test can set it by hand.
class Clock {
 public:
  virtual ~Clock() = default;
  // Milliseconds since 1970 in UTC. Jumps when somebody sets the device's calendar.
  virtual std::int64_t calendarMillis() const = 0;
  // Milliseconds since the device started, asleep or awake. Never jumps.
  virtual std::int64_t bootMillis() const = 0;
};

class SystemClock final : public Clock {
 public:
  std::int64_t calendarMillis() const override;
  std::int64_t bootMillis() const override;
};

class ManualClock final : public Clock {
 public:
  std::int64_t calendarMillis() const override { return calendar; }
  std::int64_t bootMillis() const override { return boot; }
  void advance(std::int64_t millis) { calendar += millis, boot += millis; }

  std::int64_t calendar = 0;
  std::int64_t boot = 0;
};

// Another clock, ahead of it by as much as somebody says.
class ShiftedClock final : public Clock {
 public:
  explicit ShiftedClock(const Clock& base) : base_(base) {}
  std::int64_t calendarMillis() const override { return base_.calendarMillis() + ahead; }
  std::int64_t bootMillis() const override { return base_.bootMillis() + ahead; }

  std::int64_t ahead = 0;

 private:
  const Clock& base_;
};

}  // namespace quav
