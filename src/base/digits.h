#pragma once

#include <cstdint>
#include <string>

#include "base/culture.h"

namespace quav {

// A number between its two forms: 0.DIGITS times ten to the power of `point`. Zero has no digits; others
// neither begin nor end with "0".
struct Digits {
  bool negative = false;
  std::string digits;
  int point = 0;

  static Digits of(std::int64_t number);
  static Digits of(double number, int significant);  // for a finite number

  // Halves go away from zero, as people expect of the digits they see.
  void roundToDecimals(int decimals);
  // All digits before the decimal point, filled up with zeros to the least numbers asked for.
  std::string plain(int leastWhole, int leastDecimals, const Culture& culture, bool grouped = false) const;
};

}  // namespace quav
