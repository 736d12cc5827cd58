#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

namespace quav {

// Texts for the player name what is to be put into them in braces, such as {DAYS}.
using Placeholders = std::initializer_list<std::pair<std::string_view, std::string_view>>;

// All at once, so that a value that looks like a placeholder itself stays what it is.
std::string filled(std::string_view text, Placeholders values);

inline void replaceFirst(std::string& text, std::string_view what, std::string_view with) {
  if (const std::size_t at = text.find(what); at != text.npos) text.replace(at, what.size(), with);
}

}  // namespace quav
