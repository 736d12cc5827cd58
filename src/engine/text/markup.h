#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math.h"

namespace quav {

// A text taken apart into its letters and their looks.
//   [RRGGBB] [RRGGBBAA]   a colour, until [-] brings back the one before
//   [s] [u] [b] [i]       struck out, underlined, bold, slanted, until [/s] and so on
// Any other bracket is text.
struct MarkedText {
  struct Look {
    std::optional<Color> color;
    bool strike = false, underline = false, bold = false, italic = false;
    friend bool operator==(const Look&, const Look&) = default;
  };

  std::u16string text;              // with line feeds, but no other control characters
  std::vector<std::uint8_t> looks;  // of each unit of the text: which of the used looks
  std::vector<Look> used{{}};       // the first is the plain one
};

MarkedText readMarkup(std::string_view text, bool markup);
// The letters alone.
std::string stripMarkup(std::string_view text);
// For what somebody else has written: every bracket in it is text.
std::string withoutMarkup(std::string_view text);

}  // namespace quav
