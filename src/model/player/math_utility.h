#pragma once

#include <cstdint>
#include <numeric>
#include <span>

namespace quav {

// The greatest common divisor of numbers that are not negative; 0 when all of them are 0 or there are none.
constexpr std::int32_t GCD(std::span<const std::int32_t> numbers) {
  std::int64_t divisor = 0;
  for (const std::int64_t number : numbers) divisor = std::gcd(divisor, number);
  return static_cast<std::int32_t>(divisor);
}
// Divides them all by it.
constexpr void ArrayGCD(std::span<std::int32_t> numbers) {
  const std::int32_t divisor = GCD(numbers);
  if (divisor == 0) return;
  for (std::int32_t& number : numbers) number /= divisor;
}

}  // namespace quav
