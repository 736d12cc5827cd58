#include "services/metrics_bridge.h"

#include "engine/engine.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"

namespace quav {
namespace {

Metrics& metrics() { return Engine::current().platform().metrics(); }

}  // namespace

void MetricsBridge::Init(const std::string& gameEnvironment) {
  metrics().setDefault("game", gameEnvironment == "live" ? "quav2" : "quav2_" + gameEnvironment);
  install(std::make_shared<MetricsBridge>());
}

void MetricsBridge::LogEvent(const std::string& name, const std::map<std::string, std::string>& data) {
  if (Engine::exists()) metrics().log(name, data);  // the last save may report after it
}
void MetricsBridge::SetUserConsent(bool consent) { metrics().setConsent(consent); }

}  // namespace quav
