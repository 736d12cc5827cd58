#include "services/metrics_bridge.h"

#include <array>

#include "engine/engine.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"

namespace quav {
namespace {

Metrics& metrics() { return Engine::current().platform().metrics(); }

constexpr std::array personal{"user_game_id", "vyk_id", "display_name", "body"};  // the last of a login

}  // namespace

void MetricsBridge::Init(const std::string& gameEnvironment) {
  metrics().setDefault("game", gameEnvironment == "live" ? "quav2" : "quav2_" + gameEnvironment);
  install(std::make_shared<MetricsBridge>());
}

void MetricsBridge::LogEvent(const std::string& name, const std::map<std::string, std::string>& data) {
  if (!Engine::exists()) return;  // the last save may report after it
  if (metrics().hasConsent()) return metrics().log(name, data);
  std::map<std::string, std::string> anonymous = data;
  for (const char* key : personal) anonymous.erase(key);
  metrics().logAnonymous(name, std::move(anonymous));
}
void MetricsBridge::SetUserConsent(bool consent) { metrics().setConsent(consent); }

}  // namespace quav
