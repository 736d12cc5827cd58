#include "base/value.h"

#include <algorithm>
#include <bit>
#include <functional>

namespace quav {

struct Value::Container : Shared {
  explicit Container(Kind kind) : kind(kind) {}
  const Kind kind;
  Container* nextToDestroy = nullptr;
};
struct Value::SharedTable : Container {
  explicit SharedTable(Table table) : Container(Kind::table), table(std::move(table)) {}
  Table table;
};
struct Value::SharedList : Container {
  explicit SharedList(List list) : Container(Kind::list), list(std::move(list)) {}
  List list;
};

Value::Value(Table table) : kind_(Kind::table) { data_.table = new SharedTable(std::move(table)); }
Value::Value(List list) : kind_(Kind::list) { data_.list = new SharedList(std::move(list)); }

void Value::release() noexcept {
  std::atomic<std::uint32_t>& owners = data_.shared->owners;
  // The last owner needs no exchange, which costs more than everything else here.
  if (owners.load(std::memory_order_acquire) != 1 && owners.fetch_sub(1, std::memory_order_acq_rel) != 1)
    return;
  if (kind_ == Kind::text) return delete data_.text;

  // Containers inside this one queue up instead of being destroyed inside each other, because data may be
  // nested more deeply than the stack is.
  static constinit thread_local Container* queue = nullptr;
  static constinit thread_local bool destroying = false;
  auto* container = static_cast<Container*>(data_.shared);
  container->nextToDestroy = std::exchange(queue, container);
  if (destroying) return;
  destroying = true;
  while (queue) {
    container = std::exchange(queue, queue->nextToDestroy);
    if (container->kind == Kind::table) {
      delete static_cast<SharedTable*>(container);
    } else {
      delete static_cast<SharedList*>(container);
    }
  }
  destroying = false;
}

bool Value::boolean() const {
  if (kind_ == Kind::boolean) return data_.boolean;
  throw CastError("the value is not a boolean");
}

std::int64_t Value::integer() const {
  if (kind_ == Kind::int64) return data_.int64;
  if (kind_ == Kind::int32) return data_.int32;
  throw CastError("the value is not an integer");
}

double Value::number() const {
  if (kind_ == Kind::float64) return data_.float64;
  if (kind_ == Kind::float32) return data_.float32;
  if (isNumber()) return static_cast<double>(integer());
  throw CastError("the value is not a number");
}

const std::string& Value::text() const {
  if (isText()) return data_.text->text;
  throw CastError("the value is not a text");
}

Table& Value::table() const {
  if (isTable()) return data_.table->table;
  throw CastError("the value is not a table");
}

List& Value::list() const {
  if (isList()) return data_.list->list;
  throw CastError("the value is not a list");
}

void Value::prefetchContent() const {
  const auto fetch = [](const auto& content) {
    constexpr std::size_t line = 64, most = 8 * line;
    const auto* const start = reinterpret_cast<const char*>(content.data());
    const std::size_t size = std::min(content.size_bytes(), most);
    for (std::size_t at = 0; at < size; at += line) __builtin_prefetch(start + at);
  };
  if (isTable()) fetch(data_.table->table.members());
  if (isList()) fetch(std::span(data_.list->list));
}

void Name::keep() {
  const std::string_view text = *this;
  words_ = refer(std::ranges::copy(text, new char[text.size()]).out - text.size(), text.size());
}

Table::Table(std::span<Member> members) {
  members_.reserve(members.size());
  const bool isIndexed = members.size() > mostUnindexed;
  for (Member& member : members) {
    const Name& key = member.first;
    const std::uint64_t bit = bitOf(key);
    if (seen_ & bit) {
      if (Value* earlier = find(key)) {
        *earlier = std::move(member.second);
        continue;
      }
    }
    seen_ |= bit;
    if (isIndexed) {
      append(key, std::move(member.second));
    } else {
      members_.push_back(std::move(member));
    }
  }
}

std::size_t Table::position(NameView key) const {
  if (!(seen_ & bitOf(key))) return members_.size();
  if (index_.empty()) {
    std::size_t at = 0;
    while (at < members_.size() && !(members_[at].first == key)) ++at;
    return at;
  }
  const std::uint32_t found = const_cast<Table*>(this)->slot(key);
  return found ? found - 1 : members_.size();
}

// Where the key's position stands, or would stand.
std::uint32_t& Table::slot(NameView key) {
  std::size_t at = std::hash<std::string_view>()(key);
  for (;; ++at) {
    std::uint32_t& found = index_[at & (index_.size() - 1)];
    if (found == 0 || members_[found - 1].first == key) return found;
  }
}

void Table::reindex() {
  index_.clear();
  // An index costs as much as many searches, so it waits until the table has clearly outgrown them.
  if (members_.size() <= mostUnindexed) return;
  index_.resize(std::bit_ceil(members_.size() * 3));
  for (std::size_t at = 0; at < members_.size(); ++at) {
    slot(members_[at].first) = static_cast<std::uint32_t>(at + 1);
  }
}

const Value* Table::find(NameView key) const {
  const std::size_t at = position(key);
  return at == members_.size() ? nullptr : &members_[at].second;
}

Value* Table::find(NameView key) { return const_cast<Value*>(std::as_const(*this).find(key)); }

Value& Table::operator[](NameView key) {
  Value* found = find(key);
  return found ? *found : append(key, {});
}

void Table::addCarefully(NameView key, Value&& value) {
  if (contains(key))
    throw ArgumentError("the table has the member " + std::string(std::string_view(key)) + " already");
  append(key, std::move(value));
}

Value& Table::append(NameView key, Value&& value) {
  // Growing step by step to the size of a usual record costs more than filling it.
  if (members_.capacity() == 0) members_.reserve(unindexed);
  seen_ |= bitOf(key);
  members_.emplace_back(key, std::move(value));
  if (members_.size() * 2 <= index_.size()) {
    slot(members_.back().first) = static_cast<std::uint32_t>(members_.size());
  } else if (members_.size() > mostUnindexed) {
    reindex();
  }
  return members_.back().second;
}

bool Table::erase(NameView key) {
  const std::size_t at = position(key);
  if (at == members_.size()) return false;
  members_.erase(members_.begin() + static_cast<std::ptrdiff_t>(at));
  reindex();
  return true;
}

}  // namespace quav
