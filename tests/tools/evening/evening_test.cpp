#include "tools/evening/evening.h"

#include <gtest/gtest.h>

#include "client/neighbours/made_up_letters.h"
#include "commands/entities/buying_entities.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/content_game.h"
#include "model/content_ids.h"
#include "model/rules/mail/mailbox.h"
#include "model/rules/space.h"

namespace quav {
namespace {

struct EveningTest : testing::Test, ContentGame {
  static PlayerState& player() { return *game().activePlayer; }
  static double longestWait(const std::vector<SimulatedPlayer::Wait>& waits) {
    double longest = 0;
    for (const SimulatedPlayer::Wait& wait : waits) longest = std::max(longest, wait.length);
    return longest;
  }
};

// Numbers of the catalogue may change as they like, as long as these stay true. `evening` tells the whole
// story.
TEST_F(EveningTest, TheNextStepIsNeverFar) {
  const std::pair<const char*, double> latest[] = {
      {"level  2", 4},     {"first new monster", 6}, {"first breeding", 6}, {"level  5", 25},
      {"five voices", 45}, {"eight voices", 100},    {"level 10", 80},      {"second island", 130}};
  for (int seed = 1; seed <= 3; ++seed) {
    SCOPED_TRACE(seed);
    const Evening evening = playEvening(clock, seed);
    for (const auto& [milestone, minute] : latest) {
      const auto reached = evening.milestones.find(milestone);
      ASSERT_NE(reached, evening.milestones.end()) << milestone;
      EXPECT_LE(reached->second, minute) << milestone;
    }
    EXPECT_GT(evening.milestones.at("level  4"), 4) << "who gets everything at once enjoys nothing";
    EXPECT_LT(longestWait(evening.waits), 2);
    for (const Evening::Look& look : evening.looks) {
      EXPECT_LT(look.waited, 0.75) << look.minute;
      EXPECT_GT(look.quests, 0) << look.minute;
    }
    EXPECT_GE(evening.deeds.at("quest_collect").times, 10);
    EXPECT_LT(longestWithoutNews(evening, 0, 60), 20);
    EXPECT_LT(longestWithoutNews(evening, 60, 140), 50);
    // Coming back is worth it.
    const auto morning =
        std::ranges::find(evening.looks, std::string_view("after the night"), &Evening::Look::when);
    EXPECT_GT(morning->waitingCoins, 1000);
  }
}

TEST_F(EveningTest, FourWeeksOfLettersAreAllDifferentAndTheirPresentsGrow) {
  SimulatedPlayer somebody(clock, 1);
  const auto coinsInLetters = [&](std::int32_t level) {
    player().info.level = level;
    player().mailbox->lastCheckedAutoCollect = game().getTime();
    std::set<std::string> subjects;
    std::int64_t sum = 0;
    for (int day = 0; day < 28; ++day) {
      pass(millisPerDay);
      const Mail letter = makeNextLetter(player(), game().getTime()).value();
      subjects.insert(letter.subject);
      for (const auto& [key, gift] : letter.entities) {
        const auto* thing = findDefinition<EntityStatic>(gift.dbId);
        EXPECT_TRUE(thing && thing->level <= level) << letter.subject;
        if (gift.dbId == coins) sum += gift.amount;
      }
      player().mailbox->lastCheckedAutoCollect = game().getTime();
    }
    EXPECT_EQ(subjects.size(), 28);
    return sum;
  };
  EXPECT_GT(coinsInLetters(30), 20 * coinsInLetters(3));
  for (std::int32_t level = 4; level < 30; ++level) coinsInLetters(level);  // and can always be taken
}

// Whatever somebody has got themselves into, they are fed, rich and in company again after half an hour.
TEST_F(EveningTest, NobodyIsStuck) {
  const auto loseAll = [] {
    for (const InventoryEntityPtr& item : player().inventory.getItemList()) item->count = 0;
  };
  const auto fillVault = [] {
    constexpr std::int32_t essence = 143, stack = 20;
    player().inventory.internalSetItem({essence, getPlayerInventoryLimit(player()) * stack});
    ASSERT_GE(getPlayerInventoryUsed(player()), getPlayerInventoryLimit(player()));
  };
  const auto fillBeds = [] {
    player().inventory.internalSetItem({coins, 10'000});
    for (int x = 0; x < 18; x += 2) {
      for (int y = 0; y < 18; ++y)
        game().tryCommand(game().command<GameEntityBuy>(pipfrond, homeIsland, 0, x, y, false));
    }
    ASSERT_EQ(usedBeds(player(), homeIsland), bedCount(player(), homeIsland));
  };
  const std::pair<const char*, std::function<void()>> troubles[] = {
      {"no coins and no food", loseAll},
      {"a full vault", fillVault},
      {"a full vault and no coins", [&] { loseAll(), fillVault(); }},
      {"no bed", fillBeds},
      {"no bed, no coins and no food", [&] { fillBeds(), loseAll(); }}};
  for (const auto& [trouble, begin] : troubles) {
    SCOPED_TRACE(trouble);
    SimulatedPlayer somebody(clock, 1);
    begin();
    somebody.play(30);
    EXPECT_LT(longestWait(somebody.waits()), 5);
    EXPECT_GE(somebody.deeds().at("order_complete").times, 10);
    EXPECT_GE(somebody.voices(homeIsland), 3);
  }
}

}  // namespace
}  // namespace quav
