#pragma once

#include <cstddef>
#include <span>

#include "base/value.h"

namespace quav {

Value parseJson(std::span<const std::byte> text);

}  // namespace quav
