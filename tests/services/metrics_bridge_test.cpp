#include "services/metrics_bridge.h"

#include "engine/engine.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"

namespace quav {
namespace {

TEST(MetricsBridge, BringsEventsToTheDevice) {
  for (const auto& [environment, game] : {std::pair{"live", "quav2"}, {"dev1", "quav2_dev1"}}) {
    Engine engine;
    MetricsBridge::Init(environment);
    const Metrics::Data data{{"level", "3"}, {"user_game_id", "77"}, {"display_name", "Ada"}};
    MetricsPort::current().LogEvent("level_up", data);
    MetricsPort::current().SetUserConsent(true);
    MetricsPort::current().LogEvent("level_up", data);
    const auto& entries = engine.platform().metrics().entries();
    ASSERT_EQ(entries.size(), 2);
    EXPECT_EQ(entries[0].name, "level_up");
    EXPECT_EQ(entries[0].data, (Metrics::Data{{"level", "3"}})) << "nobody has agreed to more";
    Metrics::Data all = data;
    all["game"] = game;
    EXPECT_EQ(entries[1].data, all);
  }
  MetricsPort::current().LogEvent("too_late", {});
  MetricsPort::install(nullptr);
}

}  // namespace
}  // namespace quav
