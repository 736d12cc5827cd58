#include <random>

#include "base/log.h"
#include "model/game/played_game.h"
#include "model/player/repair/save_repair.h"

namespace quav {
namespace {

// Replaces single values of a JSON text by others that no writer would have left there.
class Damage {
 public:
  explicit Damage(std::string text) : text_(std::move(text)) {
    for (std::size_t at = 0; at < text_.size(); ++at) {
      if (text_[at] != ':' && text_[at] != '[' && text_[at] != ',') continue;
      const std::size_t begin = text_.find_first_not_of(" :[,", at);
      if (begin == text_.npos || !std::strchr("-0123456789tf", text_[begin])) continue;
      values_.emplace_back(begin, text_.find_first_of(",]}", begin));
      at = values_.back().second - 1;
    }
  }
  std::string next() {
    static constexpr const char* others[] = {
        "null", "-1",   "0",  "2147483647", "-2147483648", "9223372036854775807",
        "1e99", "\"\"", "[]", "{}",         "255",         "65536"};
    std::string damaged = text_;
    const auto [begin, end] = values_[random_() % values_.size()];
    return damaged.replace(begin, end - begin, others[random_() % std::size(others)]);
  }

 private:
  std::string text_;
  std::vector<std::pair<std::size_t, std::size_t>> values_;
  std::mt19937 random_{1};
};

struct DamageTest : testing::Test, PlayedGame {
  DamageTest() { Log::setPrinted(false); }
  ~DamageTest() override { Log::setPrinted(true); }
};

TEST_F(DamageTest, ABrokenSaveIsRefusedOrPlayable) {
  play<GainCommand>(xp, 3000);
  play<BuildCommand>(monsterKind, 12, 6);
  send();
  play<GainCommand>(coins, 7);
  const std::string good = save();
  const std::string standing = player().toJson().ToString();
  Damage damage(good);
  int refused = 0, played = 0;
  for (int i = 0; i < 150; ++i) {
    const std::string damaged = damage.next();
    try {
      load(damaged);
    } catch (const Error&) {
      // What was there before is there still.
      EXPECT_TRUE(player().toJson().ToString() == standing && save() == good) << damaged;
      ++refused;
      continue;
    }
    // Whatever could be read can be played, repaired and saved; an error costs no more than one command.
    for (const auto& step : std::vector<std::function<void()>>{
             [] { play<GainCommand>(xp, 100); }, [] { play<BuildCommand>(decoration, 1, 14); },
             [] { play<FeedCommand>(12); },
             [] { updateStaticDataVersion(game().activePlayer, game().getTime(), 17796, 17831); }}) {
      try {
        step();
      } catch (const std::exception&) {
      }
      EXPECT_TRUE(GameServerState::isForFrontEnd);
    }
    EXPECT_NO_THROW(load(save())) << damaged;
    ++played;
    load(good);
  }
  EXPECT_GT(refused, 0);
  EXPECT_GT(played, 0);
}

}  // namespace
}  // namespace quav
