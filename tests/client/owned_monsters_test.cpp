#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "model/content_game.h"
#include "model/player/entities/monster.h"
#include "model/player/island.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

// 220 is a variant of 200.
TEST(OwnedMonsters, CountEachKindOnceAndVariantsForTheirOriginal) {
  const ContentGame demonstration;
  GameServerState& game = GameServerState::Instance();
  const auto player = std::make_shared<PlayerState>();
  game.setPlayer(player);
  const std::string none = GameServerState::Instance().local->OwnedOfTotalMonsterString(1);
  ASSERT_TRUE(none.starts_with("0/")) << none;
  const int total = std::stoi(none.substr(2));

  const auto place = [&](std::int32_t kind) {
    const auto island = player->getIslandByID(1);
    if (island->getGrids().empty()) island->initGrids();
    const auto monster = std::make_shared<Monster>(kind, player->generateInstanceId());
    island->addInstanceItemAtPosition(monster, 1, island->getGrids().begin()->first, 0, 0, false);
  };
  place(200);
  place(200);
  EXPECT_EQ(GameServerState::Instance().local->OwnedOfTotalMonsterString(1), fmt::format("1/{}", total));
  place(220);
  EXPECT_EQ(GameServerState::Instance().local->OwnedOfTotalMonsterString(1), fmt::format("2/{}", total + 1));
  EXPECT_TRUE(game.local->IsChromaticsSeen(1, 200));
  const auto island = player->getIslandByID(1);
  for (const WorldEntityPtr& monster : island->getInstanceItems()) island->removeInstanceItem(*monster);
  EXPECT_EQ(GameServerState::Instance().local->OwnedOfTotalMonsterString(1),
            fmt::format("2/{}", total + 1));  // once collected
}

}  // namespace
}  // namespace quav
