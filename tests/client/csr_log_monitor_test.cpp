#include "client/support/csr_log_monitor.h"

#include "base/log.h"
#include "json/json_array.h"

namespace quav {
namespace {

TEST(CSRLogMonitor, KeepsTheLastLinesAndFoldsRepeats) {
  Log::setPrinted(false);
  CSRLogMonitor::Initialize();
  CSRLogMonitor::Initialize();  // hears each line once all the same
  const auto logs = [] { return CSRLogMonitor::toJson().getJsonArray("logs").objects(); };
  for (int i = 0; i < 150; ++i) Log::info("line {}", i);
  EXPECT_EQ(logs().size(), 100);
  EXPECT_EQ(logs()[0].getString("condition"), "line 50");

  for (const char* text : {"A", "A", "B", "A"}) Log::warning("{}", text);
  const auto last = logs();
  EXPECT_EQ(last[97].getInt("count"), 2);
  EXPECT_EQ(last[97].getJsonArray("time").elements().size(), 2);
  EXPECT_EQ(last[99].getString("condition"), "A");
  EXPECT_EQ(last[99].getString("type"), "Warning");

  for (int i = 0; i < 1000; ++i) Log::error("again and again");
  EXPECT_EQ(logs()[99].getInt("count"), 1000);
  EXPECT_EQ(logs()[99].getJsonArray("time").elements().size(), 100);
  Log::setPrinted(true);
}

}  // namespace
}  // namespace quav
