#include "model/catalogue/xp_table.h"

#include <limits>

#include "json/json_reader.h"

namespace quav {
namespace {

TEST(XPTable, GrowsWithTheLevel) {
  XPTable table;
  EXPECT_EQ(table.tableValue(1), 2000);
  EXPECT_EQ(table.tableValue(4), 10000);
  EXPECT_EQ(table.tableIntSum(5, 4), 10000);
  EXPECT_EQ(table.tableIntSum(2, 5), 0);

  table.overrideValues[3] = 2500;
  EXPECT_EQ(table.tableValue(3), 2.5);
  EXPECT_EQ(table.tableInt(3), 2);
  EXPECT_EQ(table.tableValueAsPercent(3), 250);
  EXPECT_GT(table.tableDouble(3.0), 6000);
}

TEST(XPTable, WholeNumbersForgiveAnErrorAndStayInTheirType) {
  struct Case {
    std::int32_t offset;  // which is the value at level 0, in thousandths of `scale`
    std::int32_t scale;
    std::int32_t whole;
    std::int64_t longWhole;
  };
  constexpr std::int32_t least = std::numeric_limits<std::int32_t>::min(),
                         most = std::numeric_limits<std::int32_t>::max();
  const Case cases[] = {
      {2999, 1000, 2, 2},
      {100000, 290, 29, 29},  // 0.29 × 100 is a little less than 29
      {most, most, most, 4611686014132},
      {least, most, least, -4611686016279},
  };
  for (const Case& one : cases) {
    XPTable table;
    table.exponent = 1000;
    table.offset = one.offset;
    table.scale = one.scale;
    EXPECT_EQ(table.tableInt(0), one.whole);
    EXPECT_EQ(table.tableLong(0), one.longWhole);
  }

  XPTable infinite;
  infinite.exponent = 0;  // divides by the level
  EXPECT_EQ(infinite.tableInt(0), least);
  infinite.scale = 0;  // no number at all
  EXPECT_EQ(infinite.tableInt(0), 0);
}

}  // namespace
}  // namespace quav
