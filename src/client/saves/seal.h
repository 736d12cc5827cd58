#pragma once

#include <string>
#include <string_view>

namespace quav {

// Saved texts have their hash on a last line of its own, because a single wrong bit may still make good JSON,
// such as the number of a journal that does not exist. Those who read JSON pass over it.
enum class Seal { none, good, broken };  // none: as older versions have written it

std::string sealed(std::string text);
Seal sealOf(std::string_view text);

// The same for one object on a line among others, which has the first digits of its hash behind it.
std::string sealedLine(std::string object);
Seal sealOfLine(std::string_view line);

}  // namespace quav
