#pragma once

#include <string>
#include <string_view>

namespace quav {

// Texts for the player name what is to be put into them in braces, such as {DAYS}.
inline void replaceFirst(std::string& text, std::string_view what, std::string_view with) {
  if (const std::size_t at = text.find(what); at != text.npos) text.replace(at, what.size(), with);
}
inline void replaceAll(std::string& text, std::string_view what, std::string_view with) {
  for (std::size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size())) {
    text.replace(at, what.size(), with);
  }
}

}  // namespace quav
