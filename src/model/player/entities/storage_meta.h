#pragma once

#include "model/json_keys.h"

namespace quav {

// An entity that was put into storage, and the island on which it stood.
struct StorageMeta {
  void jsonKeys(JsonKeys& json) {
    json.key("instance", instanceId);
    json.key("island", islandId);
  }

  std::int32_t instanceId = 0;
  std::int32_t islandId = 0;
};

}  // namespace quav
