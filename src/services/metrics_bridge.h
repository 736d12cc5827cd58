#pragma once

#include <string>

#include "model/ports/metrics_port.h"

namespace quav {

// Brings what the game reports to the device's metrics. Until the player has signed in, and so agreed to it,
// nothing there says who they are.
class MetricsBridge : public MetricsPort {
 public:
  // From now on. The environment is that of the servers: only "live" players count as such.
  static void Init(const std::string& gameEnvironment);

  void LogEvent(const std::string& name, const std::map<std::string, std::string>& data) override;
  void SetUserConsent(bool consent) override;
};

}  // namespace quav
