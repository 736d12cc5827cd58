#pragma once

#include <cstdint>

namespace quav {

// Takes note of what commands do. The client keeps nothing of it; a server would derive its own.
class MetricsData {
 public:
  virtual ~MetricsData() = default;
  virtual void setPlayerLevelAfter(std::int32_t /*level*/) {}
};

}  // namespace quav
