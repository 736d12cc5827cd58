#include "localization/placeholders.h"

#include <algorithm>

namespace quav {

std::string filled(std::string_view text, Placeholders values) {
  std::string result;
  while (!text.empty()) {
    const auto value = std::ranges::find_if(values, [&](const auto& v) { return text.starts_with(v.first); });
    const bool isPlaceholder = value != values.end();
    result += isPlaceholder ? value->second : text.substr(0, 1);
    text.remove_prefix(isPlaceholder ? value->first.size() : 1);
  }
  return result;
}

}  // namespace quav
