#pragma once

#include <string>
#include <string_view>

namespace quav {

// Saved texts have their hash on a last line of its own, because a single wrong bit may still make good JSON,
// such as the number of a journal that does not exist. Those who read JSON pass over it.
enum class Seal { none, good, broken };  // none: as older versions have written it

std::string sealed(std::string text);
Seal sealOf(std::string_view text);

}  // namespace quav
