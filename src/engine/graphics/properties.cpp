#include "engine/graphics/properties.h"

#include <algorithm>

namespace quav {

void PropertyBlock::set(std::string_view name, Property value) {
  const auto found = std::ranges::find(values_, name, &std::pair<std::string, Property>::first);
  if (found != values_.end()) {
    found->second = std::move(value);
  } else {
    values_.emplace_back(name, std::move(value));
  }
}

const Property* PropertyBlock::find(std::string_view name) const {
  const auto found = std::ranges::find(values_, name, &std::pair<std::string, Property>::first);
  return found == values_.end() ? nullptr : &found->second;
}

void PropertyBlock::remove(std::string_view name) {
  std::erase_if(values_, [&](const auto& value) { return value.first == name; });
}

}  // namespace quav
