#pragma once

#include "json/json_object.h"

namespace quav {

// Keeps the last lines of the log for whoever helps a player, and reports exceptions.
struct CSRLogMonitor {
  static void Initialize();  // from now on, until the program ends
  static JsonObject toJson();
};

}  // namespace quav
