#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <limits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/error.h"

namespace quav {

class Value;
using List = std::vector<Value>;
class Table;

// Plain data of any shape: what JSON text reads into, and what the fields of described types are set from.
// Tables and lists are shared: copying a value copies the handle, and a change is seen through every copy.
class Value {
 public:
  enum class Kind : std::uint8_t { null, boolean, int32, int64, float32, float64, text, table, list };

  Value() = default;
  Value(std::nullptr_t) {}
  // Any integer that surely fits 64 bits with a sign.
  template <std::integral T>
    requires(std::is_signed_v<T> || sizeof(T) < sizeof(std::int64_t))
  Value(T value) {
    if constexpr (std::same_as<T, bool>) {
      kind_ = Kind::boolean, data_.boolean = value;
    } else if constexpr (std::in_range<std::int32_t>(std::numeric_limits<T>::max())) {
      kind_ = Kind::int32, data_.int32 = value;
    } else {
      kind_ = Kind::int64, data_.int64 = value;
    }
  }
  Value(float value) : kind_(Kind::float32) { data_.float32 = value; }
  Value(double value) : kind_(Kind::float64) { data_.float64 = value; }
  Value(std::string value) : kind_(Kind::text) { data_.text = new SharedText{{}, std::move(value)}; }
  Value(std::string_view value) : Value(std::string(value)) {}
  Value(const char* value) : Value(std::string(value)) {}
  Value(std::optional<std::string> value) {  // absent is null
    if (value) *this = std::move(*value);
  }
  Value(Table table);
  Value(List list);

  Value(const Value& other) noexcept : kind_(other.kind_), data_(other.data_) {
    if (isShared()) data_.shared->owners.fetch_add(1, std::memory_order_relaxed);
  }
  Value(Value&& other) noexcept : kind_(std::exchange(other.kind_, Kind::null)), data_(other.data_) {}
  Value& operator=(Value other) noexcept {
    std::swap(kind_, other.kind_);
    std::swap(data_, other.data_);
    return *this;
  }
  ~Value() {
    if (isShared()) release();
  }

  Kind kind() const { return kind_; }
  bool isNull() const { return kind_ == Kind::null; }
  bool isText() const { return kind_ == Kind::text; }
  bool isTable() const { return kind_ == Kind::table; }
  bool isList() const { return kind_ == Kind::list; }
  bool isNumber() const { return kind_ >= Kind::int32 && kind_ <= Kind::float64; }

  // Each throws CastError when the value is of another kind. Numbers convert between their widths.
  bool boolean() const;
  std::int64_t integer() const;
  double number() const;
  const std::string& text() const;
  Table& table() const;
  List& list() const;

  // Begins to bring a text, table or list near the processor, for who will come to it after some others.
  void prefetch() const {
    if (isShared()) __builtin_prefetch(data_.shared);
  }
  // The same for what a table or list holds, once it is near itself.
  void prefetchContent() const;

 private:
  // What all the copies of a text, table or list hold together. Copies may live on several threads.
  struct Shared {
    std::atomic<std::uint32_t> owners{1};
  };
  struct SharedText : Shared {
    std::string text;
  };
  struct Container;
  struct SharedTable;
  struct SharedList;
  union Data {
    bool boolean;
    std::int32_t int32;
    std::int64_t int64 = 0;
    float float32;
    double float64;
    Shared* shared;
    SharedText* text;
    SharedTable* table;
    SharedList* list;
  };

  bool isShared() const { return kind_ >= Kind::text; }
  void release() noexcept;

  Kind kind_ = Kind::null;
  Data data_;
};

// What a member is called, owned by somebody else. It is compared far more often than read, so short names,
// as nearly all are, stand in two words of their own. A literal has become that when the program is built.
class NameView {
 public:
  template <std::convertible_to<std::string_view> T>
  NameView(const T& text) : NameView(std::string_view(text)) {}
  NameView(std::string_view text)
      : words_(text.size() <= mostShort ? pack(text) : refer(text.data(), text.size())) {}

  operator std::string_view() const& {
    if (isLong()) return {longText(), words_[1] & ~longMark};
    return {reinterpret_cast<const char*>(words_.data()), words_[1] >> lengthShift};
  }
  friend bool operator==(const NameView& a, const NameView& b) {
    if (a.isLong() && b.isLong()) return std::string_view(a) == std::string_view(b);
    return ((a.words_[0] ^ b.words_[0]) | (a.words_[1] ^ b.words_[1])) == 0;
  }

 protected:
  friend class Table;
  // Up to fifteen characters, zeros, and their number in the last byte; or an address and the length.
  using Words = std::array<std::uint64_t, 2>;
  static constexpr std::size_t mostShort = 15;
  static constexpr int lengthShift = 56;
  static constexpr std::uint64_t longMark = std::uint64_t{0xFF} << lengthShift;
  static_assert(std::endian::native == std::endian::little);

  static Words pack(std::string_view shortText) {
    const char* const at = shortText.data();
    const std::size_t size = shortText.size();
    Words words{0, std::uint64_t{size} << lengthShift};
    if (size >= 8) {
      words[0] = load<std::uint64_t>(at);
      words[1] |= load<std::uint64_t>(at + size - 8) >> 1 >> (8 * (16 - size) - 1);
    } else if (size >= 4) {
      words[0] = load<std::uint32_t>(at) | std::uint64_t{load<std::uint32_t>(at + size - 4)}
                                               << 8 * (size - 4);
    } else {
      for (std::size_t i = 0; i < size; ++i)
        words[0] |= std::uint64_t{static_cast<std::uint8_t>(at[i])} << 8 * i;
    }
    return words;
  }
  template <class T>
  static T load(const char* from) {
    T word;
    std::memcpy(&word, from, sizeof word);
    return word;
  }
  static Words refer(const char* longText, std::size_t size) {
    return {reinterpret_cast<std::uint64_t>(longText), size | longMark};
  }
  bool isLong() const { return words_[1] >= longMark; }
  const char* longText() const { return reinterpret_cast<const char*>(words_[0]); }

  Words words_;
};

// The same with a text of its own.
class Name : public NameView {
 public:
  explicit Name(NameView name) : NameView(name) {
    if (isLong()) keep();
  }
  Name(const Name& other) : Name(static_cast<const NameView&>(other)) {}
  Name(Name&& other) noexcept : NameView(other) { other.words_ = {}; }
  Name& operator=(Name other) noexcept {
    std::swap(words_, other.words_);
    return *this;
  }
  ~Name() {
    if (isLong()) delete[] longText();
  }

 private:
  void keep();
};

// Members by name, in the order in which they were added; names compare exactly. Adding or erasing a member
// moves the others: keep a copy of a value, which is cheap, and not a reference to it.
class Table {
 public:
  using Member = std::pair<Name, Value>;

  Table() = default;
  explicit Table(std::size_t expectedSize) { members_.reserve(expectedSize); }
  // Takes the members out of `members`. Of those with the same name the last one counts.
  explicit Table(std::span<Member> members);

  std::size_t size() const { return members_.size(); }
  bool empty() const { return members_.empty(); }
  bool contains(NameView key) const { return find(key); }
  const Value* find(NameView key) const;
  Value* find(NameView key);
  // The same for who asks for members in their order: looks first at the one at `next`, and then moves it on.
  const Value* find(NameView key, std::size_t& next) const {
    const bool isNext = next < members_.size() && members_[next].first == key;
    const std::size_t at = isNext ? next : position(key);
    if (at == members_.size()) return nullptr;
    next = at + 1;
    return &members_[at].second;
  }
  // The member of that name, made null at the end when there is none.
  Value& operator[](NameView key);
  // Throws ArgumentError, and changes nothing, when there is such a member already.
  void add(NameView key, Value value) {
    const std::uint64_t bit = bitOf(key);
    if ((seen_ & bit) || members_.size() >= std::min(members_.capacity(), mostUnindexed))
      return addCarefully(key, std::move(value));
    seen_ |= bit;  // as with most members of most records
    members_.emplace_back(key, std::move(value));
  }
  bool erase(NameView key);

  // Walks the members with their names as texts: `for (const auto& [name, value] : table)`.
  class Iterator {
   public:
    using value_type = std::pair<std::string, const Value&>;
    using difference_type = std::ptrdiff_t;
    Iterator() = default;
    explicit Iterator(const Member* at) : at_(at) {}
    value_type operator*() const { return {std::string(at_->first), at_->second}; }
    Iterator& operator++() {
      ++at_;
      return *this;
    }
    Iterator operator++(int) { return Iterator(at_++); }
    bool operator==(const Iterator&) const = default;

   private:
    const Member* at_ = nullptr;
  };
  Iterator begin() const { return Iterator(members_.data()); }
  Iterator end() const { return Iterator(members_.data() + members_.size()); }
  std::span<const Member> members() const { return members_; }  // as they are, for who is in a hurry

 private:
  // Few members are found fastest by looking at each.
  static constexpr std::size_t unindexed = 16, mostUnindexed = unindexed + unindexed / 2;

  static std::uint64_t bitOf(NameView key) {
    const std::uint64_t word = key.isLong() ? key.words_[1] : key.words_[0] ^ key.words_[1];
    return std::uint64_t{1} << (word * 0x9E3779B97F4A7C15 >> 58);
  }
  void addCarefully(NameView key, Value&& value);
  std::size_t position(NameView key) const;  // size() when there is none
  std::uint32_t& slot(NameView key);
  void reindex();
  Value& append(NameView key, Value&& value);

  std::vector<Member> members_;
  // One bit for each name that was ever here, by which most names that are not here are known at once.
  std::uint64_t seen_ = 0;
  // An open hash table of positions, counted from 1; empty while there are few members.
  std::vector<std::uint32_t> index_;
};

}  // namespace quav
