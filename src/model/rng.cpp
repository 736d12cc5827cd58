#include "model/rng.h"

#include "base/numbers.h"
#include "model/game/game_server_state_base.h"

namespace quav {
namespace {

constexpr std::int32_t shiftLeft(std::int32_t word, int bits) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(word) << bits);
}

}  // namespace

RNG::RNG(IByteBuf& buffer) {
  for (std::int32_t& word : state) word = buffer.readInt();
}

void RNG::write(IByteBuf& buffer) const {
  for (const std::int32_t word : state) buffer.writeInt(word);
}

RNG RNG::create(std::int32_t seed) {
  RNG made;
  made.state[1] = seed;
  return made;
}

std::int32_t RNG::createSeed() {
  return cut32(GameServerStateBase::Instance().internalNowCalanderTime().getLong());
}

RNG RNG::createRNG() {
  RNG made;
  made.state[0] = rand();
  return made;
}

std::int32_t RNG::rand() {
  // The shifts to the right copy the sign, so these are no rotations.
  auto& [w0, w1, w2, w3] = state;
  const std::int32_t c = wrappingAdd(w3, ~w0);
  const std::int32_t d = wrappingAdd(shiftLeft(c, 8) ^ (c >> 24), w2);
  const std::int32_t a = wrappingAdd(shiftLeft(d, 16) ^ (d >> 16), w1);
  const std::int32_t b = wrappingAdd(shiftLeft(a, 24) ^ (a >> 8), w0);
  state = {b, a, d, c};
  return b & 0x7FFFFFFF;
}

std::int32_t RNG::rand(std::int32_t range) { return guardedRemainder(rand(), range); }

std::int32_t RNG::rand(std::int32_t min, std::int32_t max) {
  return wrappingAdd(min, rand(wrappingSubtract(max, min)));
}

float RNG::randf() { return static_cast<float>(rand()) * 0x1p-31f; }
float RNG::randf(float min, float max) { return (max - min) * randf() + min; }
double RNG::randd() { return rand() * 0x1p-31; }
double RNG::randd(double min, double max) { return (max - min) * randd() + min; }

void RNG::jsonKeys(JsonKeys& json) {
  json.key("s1", state[0]);
  json.key("s2", state[1]);
  json.key("s3", state[2]);
  json.key("s4", state[3]);
}

}  // namespace quav
