#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <vector>

namespace quav {

// A list of the static data: definitions of one kind, in the order in which the content lists them.
template <class T>
class DatabaseIDGenerator {
 public:
  // The first one with that id, or none.
  std::shared_ptr<T> FindByDatabaseID(std::int32_t id) const {
    const auto found = std::ranges::find(Items, id, [](const auto& item) { return item->getDatabaseID(); });
    return found == Items.end() ? nullptr : *found;
  }

  std::vector<std::shared_ptr<T>> Items;
};

}  // namespace quav
