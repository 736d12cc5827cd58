#include "model/player/grid.h"

#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/islands/grid_static.h"
#include "model/player/entities/decoration.h"
#include "model/test_catalogue.h"

namespace quav {
namespace {

using Status = Game::Grid::TileStatus;

// Ten by ten tiles, of which the first is closed; and a decoration of three by two.
struct GridTest : testing::Test {
  GridTest() {
    auto& bench = catalogue.add<DecorationStatic>(400);
    bench.width = 3;
    bench.height = 2;
  }
  static WorldEntityPtr bench(std::int32_t instanceId, std::int32_t x, std::int32_t y, bool flip = false) {
    auto made = std::make_shared<Decoration>(400, instanceId);
    made->internalSetPosition(1, 0, x, y, flip);
    return made;
  }
  std::int32_t covered(std::int32_t instanceId) const {
    std::int32_t tiles = 0;
    for (std::int32_t i = 0; i < 100; ++i) tiles += grid.GetObjID(i) == instanceId;
    return tiles;
  }

  static std::shared_ptr<GridStatic> tenByTen() {
    auto made = std::make_shared<GridStatic>();
    made->width = made->height = 10;
    made->placeableTiles = {true};
    return made;
  }

  TestCatalogue catalogue;
  std::shared_ptr<GridStatic> definition = tenByTen();
  Game::Grid grid{*definition};
};

TEST_F(GridTest, KnowsWhereGroundIsFree) {
  EXPECT_EQ(grid.getStatus(-1, 0), Status::Disabled);
  EXPECT_EQ(grid.getStatus(10, 0), Status::Disabled);
  EXPECT_EQ(grid.getStatus(0, 0), Status::Disabled);
  EXPECT_FALSE(grid.isOpen(8, 0, 3, 2, false, 0));
  EXPECT_TRUE(grid.isOpen(8, 0, 3, 2, true, 0));
  EXPECT_FALSE(grid.isOpen(2147483647, 0, 3, 2, false, 0));

  grid.addEntity(bench(5, 4, 4));
  EXPECT_FALSE(grid.isOpen(6, 5, 1, 1, false, 0));
  EXPECT_TRUE(grid.isOpen(5, 4, 3, 2, false, 5));  // it may move onto itself
  EXPECT_TRUE(grid.checkStatus(Status::Occupied, 4, 4, 3, 2, false, 5));
  EXPECT_FALSE(grid.checkStatus(Status::Occupied, 4, 4, 3, 3, false, 5));
  EXPECT_TRUE(grid.checkStatus(Status::Disabled, 0, 0, 3, 2, false, 0));
  EXPECT_FALSE(grid.checkStatus(Status::Disabled, 4, 4, 1, 1, false, 0));
}

TEST_F(GridTest, EntitiesCoverTheirTiles) {
  const WorldEntityPtr first = bench(5, 4, 4), second = bench(6, 4, 4, true);
  grid.addEntity(first);
  grid.addEntity(first);
  EXPECT_EQ(covered(5), 6);
  grid.addEntity(second);  // over it
  EXPECT_EQ(covered(5), 2);
  EXPECT_EQ(covered(6), 6);
  grid.removeEntity(*first);
  EXPECT_EQ(covered(6), 2);  // what they shared is free
  grid.removeEntity(*first);
  EXPECT_EQ(covered(6), 2);
  EXPECT_EQ(grid.getEntities().size(), 1u);
}

TEST_F(GridTest, NothingIsWrittenOutside) {
  grid.addEntity(bench(5, -2, -1));
  EXPECT_EQ(covered(5), 1);
  grid.addEntity(bench(6, 9, 9));
  grid.addEntity(bench(7, -2147483647, -2147483647));
  grid.addEntity(bench(8, 2147483647, 2147483647));
  EXPECT_EQ(covered(0), 99);
  EXPECT_EQ(grid.getEntities().size(), 4u);
}

TEST_F(GridTest, TilesKeepTheirPartsApart) {
  grid.SetIsClosed(7, true);
  grid.SetObjID(7, 4194305);
  grid.SetPathID(7, 259);
  EXPECT_EQ(grid.GetObjID(7), 1);
  EXPECT_EQ(grid.GetPathID(7), 3);
  EXPECT_TRUE(grid.GetIsClosed(7));
  grid.SetObjID(7, 0);
  EXPECT_EQ(grid.GetPathID(7), 3);
  EXPECT_TRUE(grid.GetIsClosed(7));
}

}  // namespace
}  // namespace quav
