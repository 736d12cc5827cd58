#include "model/rng.h"

#include <cmath>

#include "json/json_reader.h"
#include "model/player/server_time.h"

namespace quav {
namespace {

TEST(RNG, DrawsWhatEveryDeviceDraws) {
  struct Case {
    RNG rng;
    std::array<std::int32_t, 5> draws;
  };
  Case cases[] = {
      {RNG(), {130817, 2131360770, 18021114, 2099050246, 86963180}},
      {RNG::create(12345), {956432177, 1899610979, 2094230875, 2093131018, 1577619010}},
  };
  for (Case& one : cases) {
    for (const std::int32_t draw : one.draws) EXPECT_EQ(one.rng.rand(), draw);
  }

  RNG rng;
  rng.rand();
  EXPECT_EQ(rng.toJson().ToString(), R"({"s1":130817, "s2":33488896, "s3":511, "s4":-2})");
  EXPECT_EQ(RNG(rng.toJson()), rng);
}

TEST(RNG, RangesNeverFail) {
  const auto fresh = [] { return RNG::create(12345); };  // whose first draw is 956432177
  EXPECT_EQ(fresh().rand(100), 77);
  EXPECT_EQ(fresh().rand(-100), 77);
  EXPECT_EQ(fresh().rand(0), 956432177);
  EXPECT_EQ(fresh().rand(5, 105), 82);
  EXPECT_EQ(fresh().rand(5, 5), 956432182);
  EXPECT_EQ(fresh().rand(5, 4), 5);
  EXPECT_EQ(fresh().randd(), 956432177 * std::ldexp(1.0, -31));
  EXPECT_EQ(fresh().randf(10, 20), 10 * (956432177.0f * std::ldexp(1.0f, -31)) + 10);
}

TEST(RNG, ChildrenGoTheirOwnWay) {
  RNG parent = RNG::create(7), twin = RNG::create(7);
  RNG child = parent.createRNG();
  EXPECT_EQ(child, twin.createRNG());
  EXPECT_EQ(parent, twin);
  child.rand();
  EXPECT_EQ(parent, twin);
  parent.rand();
  EXPECT_FALSE(parent == twin);
}

struct Numbers : IByteBuf {
  void writeInt(std::int32_t value) override { all.push_back(value); }
  std::int32_t readInt() override { return static_cast<std::int32_t>(readLong()); }
  void writeLong(std::int64_t value) override { all.push_back(value); }
  std::int64_t readLong() override { return all[next++]; }

  std::vector<std::int64_t> all;
  std::size_t next = 0;
};

TEST(IByteBuf, HoldsTimesAndGenerators) {
  RNG rng;
  rng.rand();
  Numbers numbers;
  ServerTime(-5'000'000'000).write(numbers);
  rng.write(numbers);
  EXPECT_EQ(numbers.all, (std::vector<std::int64_t>{-5'000'000'000, 130817, 33488896, 511, -2}));
  ServerTime time;
  time.read(numbers);
  EXPECT_EQ(time.getLong(), -5'000'000'000);
  EXPECT_EQ(RNG(numbers), rng);
}

}  // namespace
}  // namespace quav
