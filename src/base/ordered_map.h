#pragma once

#include <fmt/format.h>

#include <initializer_list>
#include <iterator>
#include <list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "base/error.h"
#include "base/field_traits.h"

namespace quav {

// A hash map that is walked in the order in which its entries were added. References and iterators to an
// entry stay good until that entry is erased, whatever else is added or erased, also while the map is walked.
template <class K, class V>
class OrderedMap {
  using Entries = std::list<std::pair<const K, V>>;

 public:
  // What look-ups take: texts need no std::string to be looked for.
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;
  using value_type = typename Entries::value_type;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries) add(key, value);
  }
  OrderedMap(const OrderedMap& other) : entries_(other.entries_) {
    for (auto entry = entries_.begin(); entry != entries_.end(); ++entry) index_.emplace(entry->first, entry);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  void swap(OrderedMap& other) noexcept {
    entries_.swap(other.entries_);
    index_.swap(other.index_);
  }

  std::size_t size() const { return entries_.size(); }
  bool empty() const { return entries_.empty(); }

  bool contains(const Key& key) const { return index_.contains(key); }
  // None when there is no such key.
  V* find(const Key& key) {
    const auto found = index_.find(key);
    return found == index_.end() ? nullptr : &found->second->second;
  }
  const V* find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  // Throws NotFoundError when there is no such key.
  V& at(const Key& key) {
    if (V* found = find(key)) return *found;
    if constexpr (fmt::is_formattable<Key>::value)
      throw NotFoundError(fmt::format("nothing has the key {}", key));
    throw NotFoundError("nothing has this key");
  }
  const V& at(const Key& key) const { return const_cast<OrderedMap*>(this)->at(key); }

  // Throws ArgumentError, and changes nothing, when the key is there already.
  V& add(K key, V value) {
    if (contains(key)) throw ArgumentError("the key was added before");
    return append(std::move(key), std::move(value));
  }
  // The value of that key, added at the end when there is none.
  V& operator[](const Key& key) {
    V* found = find(key);
    return found ? *found : append(K(key), V());
  }

  bool erase(const Key& key) {
    const auto found = index_.find(key);
    if (found == index_.end()) return false;
    const auto entry = found->second;
    index_.erase(found);  // first, because it may look at the entry's own text
    entries_.erase(entry);
    return true;
  }
  // Gives the entry that follows, to go on from.
  iterator erase(const_iterator entry) {
    index_.erase(Key(entry->first));
    return entries_.erase(entry);
  }
  void clear() {
    index_.clear();
    entries_.clear();
  }

  iterator begin() { return entries_.begin(); }
  iterator end() { return entries_.end(); }
  const_iterator begin() const { return entries_.begin(); }
  const_iterator end() const { return entries_.end(); }

 private:
  V& append(K key, V value) {
    entries_.emplace_back(std::move(key), std::move(value));
    const auto entry = std::prev(entries_.end());
    try {
      index_.emplace(entry->first, entry);
    } catch (...) {
      entries_.pop_back();
      throw;
    }
    return entry->second;
  }

  Entries entries_;
  std::unordered_map<Key, iterator> index_;
};

// Written as a table when the keys are texts, else as a list of [key, value] pairs.
template <class K, class V>
struct FieldTraits<OrderedMap<K, V>> {
  static void read(OrderedMap<K, V>& field, const Value& value, FieldContext& context) {
    OrderedMap<K, V> entries;
    if constexpr (std::is_same_v<K, std::string>) {
      for (const auto& [key, member] : value.table()) FieldTraits<V>::read(entries[key], member, context);
    } else {
      for (const Value& pair : value.list()) {
        if (pair.list().size() != 2) throw FormatError("an entry must be a [key, value] pair");
        K key{};
        V entry{};
        FieldTraits<K>::read(key, pair.list()[0], context);
        FieldTraits<V>::read(entry, pair.list()[1], context);
        entries.add(std::move(key), std::move(entry));
      }
    }
    field = std::move(entries);
  }
  static Value write(const OrderedMap<K, V>& field, FieldContext& context) {
    if constexpr (std::is_same_v<K, std::string>) {
      Table table;
      for (const auto& [key, value] : field) table[key] = FieldTraits<V>::write(value, context);
      return table;
    } else {
      List list;
      for (const auto& [key, value] : field) {
        list.push_back(List{FieldTraits<K>::write(key, context), FieldTraits<V>::write(value, context)});
      }
      return list;
    }
  }
};

}  // namespace quav
