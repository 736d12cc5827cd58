#pragma once

#include <array>
#include <cstdint>

#include "model/byte_buf.h"
#include "model/json_keys.h"

namespace quav {

// The random generator of the game's rules. Client and server draw the same numbers from the same state, to
// the bit, so neither the steps nor the number of draws of any rule may change.
class RNG {
 public:
  RNG() = default;
  explicit RNG(const JsonObject& json) { readRecord(*this, 0, json); }
  explicit RNG(IByteBuf& buffer);
  static RNG create(std::int32_t seed);
  static std::int32_t createSeed();  // from the time of day
  RNG createRNG();                   // a generator of its own, seeded with this one's next draw

  // --- draws: each takes one step. Upper ends are not reached, except that randf() may round up to 1.
  std::int32_t rand();
  std::int32_t rand(std::int32_t range);  // all of rand() for 0
  std::int32_t rand(std::int32_t min, std::int32_t max);
  float randf();
  float randf(float range) { return randf() * range; }
  float randf(float min, float max);
  double randd();
  double randd(double range) { return randd() * range; }
  double randd(double min, double max);

  // --- writing
  void jsonKeys(JsonKeys& json);
  JsonObject toJson() const { return recordBuilder(*this).build(); }
  void write(IByteBuf& buffer) const;

  friend bool operator==(const RNG&, const RNG&) = default;

 private:
  std::array<std::int32_t, 4> state{1, 0, 0, 0};
};

}  // namespace quav
