#pragma once

#include <map>
#include <string>

#include "model/ports/port.h"

namespace quav {

// Takes note of what players do.
class MetricsPort : public Port<MetricsPort> {
 public:
  virtual void LogEvent(const std::string& /*name*/, const std::map<std::string, std::string>& /*data*/) {}
  virtual void SetUserConsent(bool /*consent*/) {}  // to that
};

}  // namespace quav
