#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <string_view>
#include <utility>

#include "base/error.h"

namespace quav {

// Whether a list holds something, or one whose `projection` is that.
template <class List, class T, class Projection = std::identity>
bool contains(const List& list, const T& wanted, Projection projection = {}) {
  return std::ranges::find(list, wanted, projection) != std::ranges::end(list);
}

// Puts what must be new into a map. Throws, and changes nothing, when its key is there: "two mails have the
// key 3".
template <class Map, class Key, class Value>
auto& addNew(Map& map, std::string_view plural, Key&& key, Value&& value) {
  const auto [place, isNew] = map.try_emplace(std::forward<Key>(key), std::forward<Value>(value));
  if (!isNew) throw ArgumentError(fmt::format("two {} have the key {}", plural, place->first));
  return place->second;
}

}  // namespace quav
