#pragma once

#include <string>

#include "base/type.h"

namespace quav {

// A class with its namespace, and with the class that it stands in: "quav.Bouncer", "quav.Bouncer+Side".
std::string fullNameOf(const Type& type);

}  // namespace quav
