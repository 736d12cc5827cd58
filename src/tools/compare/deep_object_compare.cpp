#include "tools/compare/deep_object_compare.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>

#include "json/json_serializer.h"

namespace quav {
namespace {

constexpr std::size_t mostReported = 20, longestText = 200;

std::string shown(const Value* value) {
  if (!value) return "nothing";
  std::string text = JsonSerializer::Encode(*value).value_or("what holds itself");
  if (text.size() > longestText) text.replace(longestText, text.npos, "...");
  return text;
}

class Comparing {
 public:
  Differences found;

  void compare(const std::string& path, const Value* first, const Value* second, int depth = 0) {
    ++found.compared;
    const bool areTables = first && second && first->isTable() && second->isTable();
    const bool areLists = first && second && first->isList() && second->isList();
    if (depth > JsonSerializer::mostNested) {
      add(path, "nested too deeply");
    } else if (areTables) {
      const std::string start = path.empty() ? "" : path + '.';
      for (const auto& [name, value] : first->table())
        compare(start + name, &value, second->table().find(name), depth + 1);
      for (const auto& [name, value] : second->table()) {
        if (!first->table().contains(name)) compare(start + name, nullptr, &value, depth + 1);
      }
    } else if (areLists) {
      const List &left = first->list(), &right = second->list();
      for (std::size_t i = 0; i < std::min(left.size(), right.size()); ++i)
        compare(fmt::format("{}[{}]", path, i), &left[i], &right[i], depth + 1);
      if (left.size() != right.size()) add(path, fmt::format("{} vs {} elements", left.size(), right.size()));
    } else if (!first || !second || JsonSerializer::Encode(*first) != JsonSerializer::Encode(*second)) {
      add(path, shown(first) + " vs " + shown(second));
    }
  }

 private:
  void add(const std::string& path, const std::string& what) {
    found.places.push_back(path.empty() ? what : path + ": " + what);
  }
};

// Small numbers fit every field.
Value randomLike(const Value& value, std::mt19937& random) {
  const auto number = static_cast<std::int32_t>(random() % 128);
  switch (value.kind()) {
    case Value::Kind::boolean:
      return number % 2 == 1;
    case Value::Kind::int32:
    case Value::Kind::int64:
      return number;
    case Value::Kind::float32:
    case Value::Kind::float64:
      return static_cast<float>(number) * 0.125f;
    case Value::Kind::text:
      return std::to_string(number);
    case Value::Kind::list: {
      List list;
      for (const Value& element : value.list()) list.push_back(randomLike(element, random));
      return list;
    }
    default:
      return value;
  }
}

void setRandomly(const Value& value, std::mt19937& random, const std::function<void(Value)>& set) {
  if (value.isTable()) {
    for (const auto& [name, member] : value.table()) {
      setRandomly(member, random, [&, name = name](Value changed) {
        Table record;
        record[name] = std::move(changed);
        set(std::move(record));
      });
    }
  } else if (!value.isNull()) {
    try {
      set(randomLike(value, random));
    } catch (const Error&) {
      // An enumeration or an asset, which no random text names.
    }
  }
}

}  // namespace

std::string Differences::report() const {
  if (places.empty()) return "";
  std::string text = fmt::format("{} mismatches of {}", places.size(), compared);
  for (std::size_t i = 0; i < std::min(places.size(), mostReported); ++i) text += "\n  " + places[i];
  return text;
}

Differences deepCompare(const Value& first, const Value& second) {
  Comparing comparing;
  comparing.compare("", &first, &second);
  return std::move(comparing.found);
}

void randomize(void* record, const Type& type, std::mt19937& random) {
  FieldContext context;
  for (const Type* part = &type; part; part = part->base()) {
    for (const Type::Field& field : part->fields()) {
      setRandomly(field.get(field, record, context), random,
                  [&](const Value& value) { field.set(field, record, value, context); });
    }
  }
}

}  // namespace quav
