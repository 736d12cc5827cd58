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
  // For a new definition: one more than the highest.
  std::int32_t GenerateNextMaxID() const {
    std::int32_t highest = 0;
    for (const auto& item : Items) highest = std::max(highest, item->getDatabaseID());
    return highest + 1;
  }

  std::vector<std::shared_ptr<T>> Items;
};

}  // namespace quav
