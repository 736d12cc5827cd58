#include "tools/compare/deep_object_compare.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/text.h"
#include "foundation/log/output.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

std::string_view typeName(const Value& value) {
  switch (value.kind()) {
    case Value::Kind::null:
      return "none";
    case Value::Kind::boolean:
      return "bool";
    case Value::Kind::int32:
    case Value::Kind::int64:
      return "long";
    case Value::Kind::float32:
      return "float";
    case Value::Kind::float64:
      return "double";
    case Value::Kind::text:
      return "string";
    case Value::Kind::table:
      return "object";
    case Value::Kind::list:
      return "list";
  }
  return "";
}

std::string textOf(const Value& value) {
  constexpr std::size_t longestText = 200;
  if (value.isNull()) return "";
  std::string text =
      value.isText() ? value.text() : JsonSerializer::Encode(value).value_or("what holds itself");
  if (text.size() > longestText) text.replace(longestText, text.npos, "...");
  return text;
}

bool isCollection(const Value& value) { return value.isText() || value.isList(); }

// The letters of a text are a list too.
List elementsOf(const Value& value) {
  if (value.isList()) return value.list();
  List letters;
  for (const char16_t unit : toUtf16(value.text())) letters.push_back(fromUtf16({&unit, 1}));
  return letters;
}

bool isSame(const Value& first, const Value& second) {
  return JsonSerializer::Encode(first) == JsonSerializer::Encode(second);
}

}  // namespace

DeepObjectCompare::DeepObjectCompare()
    : DeepObjectCompare([](const std::string& line) { Output::Log("", "{}", line); }) {}

void DeepObjectCompare::end(std::string_view message, int found) {
  if (found > 0) tell_(fmt::format("{} error: {} mismatches of {}", message, found, counter_));
  visited_.clear();
}
int DeepObjectCompare::different(const std::string& line) {
  tell_(line);
  return 1;
}

void DeepObjectCompare::compare(std::string_view message, const Value& p1, const Value& p2) {
  counter_ = 0;
  end(message, deepCompare(fmt::format("{}:", typeName(p1)), p1, p2));
}

void DeepObjectCompare::compare(std::string_view message, const void* p1, const void* p2, const Type& t) {
  counter_ = 0;
  int found = 0;
  FieldContext context;
  for (const Type::Field* field : getAllFields(t)) {
    const Value first = field->get(*field, p1, context), second = field->get(*field, p2, context);
    const bool isDictionary = first.isTable() && !field->isRecord;
    if (compareField(t.name() + ":", field->name, first, second, isDictionary, found)) continue;
    found = 1;
    break;
  }
  end(message, found);
}

int DeepObjectCompare::deepCompare(const std::string& header, const Value& ob1, const Value& ob2) {
  if (ob1.isNull() && ob2.isNull()) return 0;
  if (ob1.isNull() || ob2.isNull())
    return different(
        fmt::format("NULL objects for {}  ob1={}   and ob2={}", header, textOf(ob1), textOf(ob2)));
  if (typeName(ob1) != typeName(ob2)) {
    return different(
        fmt::format("type mismatch for object at  {}:  {} vs {}", header, typeName(ob1), typeName(ob2)));
  }
  if (isCollection(ob1)) return compareCollections(header, ob1, ob2);
  if (!ob1.isTable()) {
    if (isSame(ob1, ob2)) return 0;
    return different(fmt::format("mismatch values for {} type:{} :{}: vs :{}:", header, typeName(ob1),
                                 textOf(ob1), textOf(ob2)));
  }

  const Table &first = ob1.table(), &second = ob2.table();
  if (&first == &second) return 0;
  const auto visited = visited_.find(&first);
  if (visited != visited_.end())
    return visited->second == &second ? 0 : different("recursion mismatch from:" + header);
  visited_.emplace(&first, &second);
  int found = 0;
  for (const auto& [name, value] : first) {
    const Value* partner = second.find(name);
    if (!compareField(header, name, value, partner ? *partner : Value(), false, found)) return 1;
  }
  for (const auto& [name, value] : second) {
    if (!first.contains(name)) compareField(header, name, {}, value, false, found);
  }
  return found;
}

// False when the rest of the record is not worth a look.
bool DeepObjectCompare::compareField(const std::string& header, const std::string& name, const Value& value1,
                                     const Value& value2, bool isDictionary, int& found) {
  ++counter_;
  const std::string place = header + name;
  if (isCollection(value1) || isCollection(value2)) {
    found += compareCollections(place, value1, value2);
  } else if (isDictionary && value2.isTable()) {
    for (const auto& [key, value] : value1.table()) {
      const Value* partner = value2.table().find(key);
      found += deepCompare(place + ".", value, partner ? *partner : Value());
    }
  } else if (value1.isTable() || value2.isTable()) {
    found += deepCompare(place + ".", value1, value2);
  } else if (!isSame(value1, value2)) {
    if (value1.isNull() || value2.isNull()) {
      found += different(fmt::format("NULL field value for {}  ob1={}   and ob2={}", header, textOf(value1),
                                     textOf(value2)));
      return !value2.isNull();
    }
    found += different(fmt::format("mismatch values for {} type:{} :{}: vs :{}:", place, typeName(value1),
                                   textOf(value1), textOf(value2)));
  }
  return true;
}

int DeepObjectCompare::compareCollections(const std::string& place, const Value& list1, const Value& list2) {
  if (!isCollection(list1) || !isCollection(list2)) {
    const auto shown = [](const Value& value) { return isCollection(value) ? textOf(value) : "<NULL>"; };
    return different(
        fmt::format("NULL list for {}  list1={}   and list2={}", place, shown(list1), shown(list2)));
  }
  const List first = elementsOf(list1), second = elementsOf(list2);
  const std::size_t pairs = std::min(first.size(), second.size()),
                    length = std::max(first.size(), second.size());
  int found = 0;
  for (std::size_t i = 0; i < pairs; ++i) {
    if (list1.isText() && list2.isText()) {
      if (first[i].text() == second[i].text()) continue;
      found += different(fmt::format("mismatch values for {}. type:char :{}: vs :{}:", place, first[i].text(),
                                     second[i].text()));
    } else {
      found += deepCompare(place + ".", first[i], second[i]);
    }
  }
  if (pairs != length)
    found += different(fmt::format("mismatch list size for {} {} vs {}", place, pairs, length));
  return found;
}

std::vector<const Type::Field*> DeepObjectCompare::getAllFields(const Type& t) {
  std::vector<const Type::Field*> fields;
  for (const Type* part = &t; part; part = part->base()) {
    for (const Type::Field& field : part->fields()) {
      if (!field.findByName) fields.push_back(&field);
    }
  }
  return fields;
}

void DeepObjectCompare::randomize(void* ob1, const Type& t) {
  FieldContext context;
  for (const Type::Field* field : getAllFields(t)) {
    const Value old = field->get(*field, ob1, context);
    const auto set = [&](const Value& value) {
      try {
        field->set(*field, ob1, value, context);
        return true;
      } catch (const Error&) {
        return false;
      }
    };
    if (old.isTable() && !field->isRecord) {
      set(Table());
    } else {
      setRandomly(old, set);
    }
  }
}

void DeepObjectCompare::setRandomly(const Value& old, const std::function<bool(const Value&)>& set) {
  const auto number = static_cast<std::int32_t>(rand_() >> 1);
  if (old.isTable()) {
    for (const auto& [name, member] : old.table()) {
      setRandomly(member, [&, name = name](const Value& value) {
        Table record;
        record[name] = value;
        return set(record);
      });
    }
  } else if (old.isList()) {
    set(List());
  } else if (old.isText()) {
    set(std::to_string(number));
  } else if (old.kind() == Value::Kind::boolean) {
    set(number % 2 == 1);
  } else if (old.kind() == Value::Kind::float32 || old.kind() == Value::Kind::float64) {
    set(static_cast<float>(number) * 0.1f);
  } else if (old.isNumber() && !set(number)) {
    set(number & 0xFF);  // a byte
  }
}

std::string differences(const Value& first, const Value& second) {
  std::string lines;
  DeepObjectCompare([&](const std::string& line) { lines += line + "\n"; }).compare("", first, second);
  return lines;
}

}  // namespace quav
