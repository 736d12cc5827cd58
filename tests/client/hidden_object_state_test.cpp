#include "model/player/entities/hidden_object_state.h"

#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/content_game.h"
#include "model/content_ids.h"
#include "model/player/player_state.h"

namespace quav {
namespace {

constexpr std::int32_t crystalKind = 90, otherKind = 91;

TEST(HiddenObjectState, FindsFreeSpotsOnTheSpawnersGrid) {
  const ContentGame demonstration;
  PlayerState player;
  player.addGridPopulated(homeIsland, 0, ServerTime());
  IslandStatic& island = *GameServerState::Instance().getStaticData()->island(homeIsland);
  const auto place = [&](std::int32_t kind, float x, std::uint8_t gridId) {
    GeneralInitialEntityPlacement placement;
    placement.x = x;
    placement.entity.setId(kind);
    placement.gridStatic = *island.grids.find(gridId);
    island.PlaceableLocations.push_back(placement);
  };
  island.PlaceableLocations.clear();
  place(crystalKind, 0, 0);
  place(crystalKind, 0.25f, 0);
  place(crystalKind, 0.5f, 0);
  place(otherKind, 5, 0);
  place(crystalKind, 6, 2);

  HiddenObjectState crystals;
  const auto find = [&](std::int32_t gridId) {
    return crystals.getValidCrystalPlacements(player, island, gridId, [](const HiddenObjectStatic& kind) {
      return kind.getDatabaseID() == crystalKind;
    });
  };
  EXPECT_TRUE(find(2).empty());  // which the player does not have
  ASSERT_EQ(find(0).size(), 3);
  const std::weak_ptr<HiddenObject> first = crystals.SpawnCrystal(island, *find(0)[0], 7);
  ASSERT_EQ(find(0).size(), 1);
  EXPECT_EQ(find(0)[0]->x, 0.5f);
  crystals.SpawnCrystal(island, *find(0)[0], 8);
  crystals.RemoveCrystals(7);
  EXPECT_TRUE(first.expired());
  EXPECT_EQ(crystals.ActiveHiddenObjects.size(), 1);
}

}  // namespace
}  // namespace quav
