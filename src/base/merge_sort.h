#pragma once

#include <algorithm>
#include <functional>
#include <vector>

namespace quav {

// Sorts by a comparison that gives a number below, at or above 0; equal items keep their order. Some orders
// of the game contradict themselves (a before b before c before a). The library's sorts may then do anything
// at all; this one gives some order of the same items, and always the same one.
template <class T, class Compare>
void mergeSort(std::vector<T>& items, const Compare& compare) {
  std::vector<T> merged;
  merged.reserve(items.size());
  for (std::size_t run = 1; run < items.size(); run *= 2) {
    merged.clear();
    for (std::size_t start = 0; start < items.size(); start += 2 * run) {
      std::size_t left = start, right = std::min(start + run, items.size());
      const std::size_t middle = right, end = std::min(middle + run, items.size());
      while (left < middle && right < end) {
        merged.push_back(compare(items[left], items[right]) <= 0 ? items[left++] : items[right++]);
      }
      merged.insert(merged.end(), items.begin() + left, items.begin() + middle);
      merged.insert(merged.end(), items.begin() + right, items.begin() + end);
    }
    items.swap(merged);
  }
}

// A comparison for it, where a key tells the order.
template <class Key>
auto comparedBy(Key key) {
  return [key](const auto& a, const auto& b) {
    const auto first = std::invoke(key, a), second = std::invoke(key, b);
    return first < second ? -1 : second < first;
  };
}

}  // namespace quav
