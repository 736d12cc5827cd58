#include "commands/exploring/hidden_objects.h"

#include "commands/command_test.h"

namespace quav {
namespace {

using enum ValidationCode;
constexpr std::int32_t crystal = 90, essence = 174, spawner = 14;

struct HiddenObjectsTest : CommandTest {
  static auto collect(std::int32_t kind = crystal, std::int32_t from = spawner) {
    return command<GameHiddenObjCollect>(kind, homeIsland, from);
  }
  // As if the last one had just been found.
  static void findAll() { writeTimer(game().getTime()); }
  static void writeTimer(ServerTime time, std::size_t size = 2) {
    std::vector<std::int32_t>& data = entity<Structure>(spawner)->craftingQueue.specializedData;
    data.resize(size);
    time.write2ints(data);
  }
};

TEST_F(HiddenObjectsTest, CrystalsAppearOneByOne) {
  using enum QuestEventName;
  const auto after = [this](std::int64_t seconds) {
    return [this, seconds] { findAll(), pass(seconds * 1000); };
  };
  const auto eighthOfYesterday = [] {
    ServerTime yesterday = game().getTime();
    yesterday.addSeconds(-3600);
    writeTimer(yesterday, 3);
    entity<Structure>(spawner)->craftingQueue.specializedData[2] = 8;
  };
  run({
      {"after five minutes", [&] { after(300)(), listen(FIND_HIDDEN_ITEM, crystal); }, collect(),
       "item 90: none -> 1; quest -19 log count: 0 -> 1; structure 14 craft specialized: 396, -980816512 -> "
       "396, -980516512, 0"},
      {"a second too early", after(299), collect(), HIDDEN_OBJECT_NOT_READY},
      {"after a day, of which only four count", after(86400), collect(),
       "item 90: none -> 1; structure 14 craft specialized: 396, -980816512 -> 396, -895316512, 0"},
      {"an essence, which is counted", [&] { eighthOfYesterday(), pass(-1000); }, collect(essence),
       "item 174: none -> 1; structure 14 craft specialized: 396, -984416512, 8 -> 396, -981717512, 9"},
      {"an essence of a new day", [&] { eighthOfYesterday(), pass(1000); }, collect(essence),
       "item 174: none -> 1; structure 14 craft specialized: 396, -984416512, 8 -> 396, -981715512, 1"},
      {"an essence, before they were counted", [&] { after(300)(), game().clientVersion = 17297; },
       collect(essence),
       "item 174: none -> 1; structure 14 craft specialized: 396, -980816512 -> 396, -980516512"},
      {"with a full vault", [&] { after(300)(), player().inventory.internalSetItem({50, 99999}); }, collect(),
       INSUFFICIENT_INVENTORY_SPACE},
      {"from a farm", {}, collect(crystal, farm), INCORRECT_OBJECT_TYPE},
      {"from nowhere", {}, collect(crystal, nobody), INCORRECT_OBJECT_TYPE},
  });
}

TEST_F(HiddenObjectsTest, NewPlayersFindOneSooner) {
  const auto spawn = [](std::int32_t from) { return command<GameHiddenObjForceSpawn>(homeIsland, from); };
  run({
      {"at once", findAll, spawn(spawner),
       "structure 14 craft specialized: 396, -980816512 -> 396, -981116512"},
      {"no longer", [] { player().info.level = 3; }, spawn(spawner), UNKNOWN_FAILURE},
      {"at a farm", {}, spawn(farm), INCORRECT_OBJECT_TYPE},
  });
}

}  // namespace
}  // namespace quav
