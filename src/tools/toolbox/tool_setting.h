#pragma once

#include <cstdlib>
#include <string>

#include "base/error.h"

namespace quav {

// Addresses and credentials of the developers' services come from the environment, never from the sources or
// the content, which players get too. docs/tools.md lists them.
inline std::string toolSetting(const char* name) {
  const char* value = std::getenv(name);
  if (!value || !*value) throw ArgumentError(std::string(name) + " is not set; see docs/tools.md");
  return value;
}

}  // namespace quav
