#include "commands/islands/land.h"

#include "commands/command_test.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t boulder = 331;

struct LandTest : CommandTest {
  static void grow(std::int32_t level, std::int64_t purse = 1000) {
    player().info.level = level;
    player().inventory.internalSetItem({coins, purse});
  }
};

TEST_F(LandTest, PlayersBuyIslands) {
  run({
      {"with the last coin", [] { grow(4); }, command<GameAddIsland>(otherIsland),
       "inventory instanceCounter: 18 -> 21; inventory myGlobalRNG drawn; island 2 grids 0: none -> 0; "
       "island 2 grids 1: none -> 1; island 2 id: none -> 2; item 4: "
       "1000 -> none; structure 19: none -> on island 2; structure 20: none -> on island 2; structure 21: "
       "none -> on island 2"},
      {"one coin short", [] { grow(4, 999); }, command<GameAddIsland>(otherIsland), INSUFFICIENT_CURRENCY},
      {"too early", [] { grow(3); }, command<GameAddIsland>(otherIsland), REQUIREMENTS_NOT_MET},
      {"again", {}, command<GameAddIsland>(homeIsland), ALREADY_HAS_ISLAND},
      {"that nobody knows", {}, command<GameAddIsland>(99), INVALID_ISLAND},
  });
}

TEST_F(LandTest, NewLevelsUnlockGrids) {
  run({
      {"with its things", [] { grow(4); }, command<GameAddGrid>(homeIsland, 2),
       "inventory instanceCounter: 18 -> 22; inventory myGlobalRNG drawn; island 1 grids 2: 6 -> 2; island 1 "
       "grids 3: none -> 6; structure 19: none -> on island 1; "
       "structure 20: none -> on island 1; structure 21: none -> on island 1; structure 22: none -> on "
       "island 1"},
      {"with a slot for the hatchery", [] { grow(5); }, command<GameAddGrid>(homeIsland, 2),
       "inventory instanceCounter: 18 -> 22; inventory myGlobalRNG drawn; island 1 grids 2: 6 -> 2; island 1 "
       "grids 3: none -> 6; structure 19: none -> on island 1; "
       "structure 20: none -> on island 1; structure 21: none -> on island 1; structure 22: none -> on "
       "island 1; structure 3 craft slots: 1 -> 2"},
      {"without, once", [] { grow(5), game().clientVersion = 14343; }, command<GameAddGrid>(homeIsland, 2),
       "inventory instanceCounter: 18 -> 22; inventory myGlobalRNG drawn; island 1 grids 2: 6 -> 2; island 1 "
       "grids 3: none -> 6; structure 19: none -> on island 1; "
       "structure 20: none -> on island 1; structure 21: none -> on island 1; structure 22: none -> on "
       "island 1"},
      {"too early", [] { grow(3); }, command<GameAddGrid>(homeIsland, 2), REQUIREMENTS_NOT_MET},
      {"again", {}, command<GameAddGrid>(homeIsland, 0), ALREADY_HAS_ISLAND},
      {"that the island lacks", {}, command<GameAddGrid>(homeIsland, 5), INVALID_ISLAND},
      {"beyond all", {}, command<GameAddGrid>(homeIsland, 256), INVALID_ISLAND},
      {"below all", {}, command<GameAddGrid>(homeIsland, -1), INVALID_ISLAND},
  });
}

TEST_F(LandTest, TheServerAddsWhatAGridLacks) {
  InitialEntityPlacement spot;
  spot.x = 13;
  spot.scaleX = 32;
  spot.startingLevel = 3;
  const auto add = [&](std::int32_t gridId, std::int32_t kind) {
    return command<GameAddMissingInitialEntityPlacement>(homeIsland, gridId, spot, kind);
  };
  run({
      {"a boulder",
       {},
       add(0, boulder),
       "inventory instanceCounter: 18 -> 19; inventory myGlobalRNG drawn; structure 19: none -> on island 1"},
      {"what is there", {}, add(0, castle), PLACING_INVALID_ITEM_TYPE},
      {"what nobody knows", {}, add(0, -1), NO_ITEMS_FOUND},
      {"on a grid that comes later", [] { grow(4); }, add(2, boulder),
       "inventory instanceCounter: 18 -> 19; inventory myGlobalRNG drawn"},
      {"on a grid that is locked", {}, add(2, boulder), REQUIREMENTS_NOT_MET},
      {"beyond all", {}, add(128, boulder), INVALID_ISLAND},
  });
}

}  // namespace
}  // namespace quav
