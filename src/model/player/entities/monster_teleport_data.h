#pragma once

#include "model/json_keys.h"

namespace quav {

// Where a monster of one island goes when it is teleported.
struct MonsterTeleportData {
  void jsonKeys(JsonKeys& json) { json.key("targetMonsterId", targetMonsterId); }

  std::int32_t targetMonsterId = 0;
};

}  // namespace quav
