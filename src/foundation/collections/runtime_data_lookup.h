#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <unordered_map>
#include <vector>

namespace quav {

// Definitions of one kind, in the order in which they were added and by their id. Of two with the same id
// both stand in the list, and the later one answers to the id.
template <class T>
class RuntimeDataLookup {
 public:
  using Item = std::shared_ptr<T>;

  void Add(Item item) {
    sorted[item->getDatabaseID()] = item;
    unsorted.push_back(std::move(item));
  }
  // Also frees the id, whoever answers to it.
  void Remove(const Item& item) {
    const std::int32_t id = item->getDatabaseID();
    const auto found = std::ranges::find(unsorted, item);
    if (found != unsorted.end()) unsorted.erase(found);
    sorted.erase(id);
  }

  T* Get(std::int32_t databaseId) const {
    const auto found = sorted.find(databaseId);
    return found == sorted.end() ? nullptr : found->second.get();
  }
  const std::vector<Item>& GetList() const { return unsorted; }
  std::vector<Item> GetTempList() const { return unsorted; }  // the caller's own

 private:
  std::vector<Item> unsorted;
  std::unordered_map<std::int32_t, Item> sorted;
};

}  // namespace quav
