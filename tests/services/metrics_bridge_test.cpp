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
    MetricsPort::current().SetUserConsent(true);
    MetricsPort::current().LogEvent("level_up", {{"level", "3"}});
    const Metrics& metrics = engine.platform().metrics();
    EXPECT_TRUE(metrics.hasConsent());
    ASSERT_EQ(metrics.entries().size(), 1);
    EXPECT_EQ(metrics.entries()[0].name, "level_up");
    EXPECT_EQ(metrics.entries()[0].data, (Metrics::Data{{"game", game}, {"level", "3"}}));
  }
  MetricsPort::current().LogEvent("too_late", {});
  MetricsPort::install(nullptr);
}

}  // namespace
}  // namespace quav
