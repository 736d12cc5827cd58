#include "foundation/json/json_serializer.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <utility>
#include <vector>

#include "base/log.h"
#include "base/numbers.h"
#include "base/text.h"

namespace quav {
namespace {

class Reader {
 public:
  explicit Reader(std::string_view text) : at_(text.data()), end_(text.data() + text.size()) {}

  // Every part gives false when the text cannot be read, which ends the whole reading.
  bool ParseValue(Value& value) {
    EatWhitespace();
    if (at_ == end_) return false;
    switch (*at_) {
      case '{':
        return ParseObject(value);
      case '[':
        return ParseArray(value);
      case '"': {
        std::string text;
        if (!ParseString(text)) return false;
        value = std::move(text);
        return true;
      }
      case 't':
        value = true;
        return skipWord("true");
      case 'f':
        value = false;
        return skipWord("false");
      case 'n':
        value = nullptr;
        return skipWord("null");
      default:
        if (!isDigit(*at_) && *at_ != '-') return false;
        ParseNumber(value);
        return true;
    }
  }

 private:
  static bool isDigit(char c) { return c >= '0' && c <= '9'; }
  static bool isOfNumber(char c) {
    return isDigit(c) || c == '.' || c == '-' || c == '+' || c == 'e' || c == 'E';
  }

  void EatWhitespace() {
    while (at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
  }
  bool skipWord(std::string_view word) {
    if (!std::string_view(at_, end_).starts_with(word)) return false;
    at_ += word.size();
    return true;
  }
  // The rest of a character whose first byte was passed over.
  void skipFollowers() {
    while (at_ != end_ && (*at_ & 0xC0) == 0x80) ++at_;
  }
  // To the next thing that is no comma.
  bool skipCommas() {
    EatWhitespace();
    while (at_ != end_ && *at_ == ',') {
      ++at_;
      EatWhitespace();
    }
    return at_ != end_;
  }

  bool ParseObject(Value& value) {
    if (++depth_ > JsonSerializer::mostNested) return false;
    ++at_;
    const std::size_t first = members_.size();
    while (true) {
      if (!skipCommas()) return false;
      if (*at_ == '}') break;
      std::string name;
      if (!ParseString(name)) return false;
      EatWhitespace();
      if (at_ == end_ || *at_ != ':') return false;
      ++at_;
      Value member;
      if (!ParseValue(member)) return false;
      members_.emplace_back(std::move(name), std::move(member));
    }
    ++at_;
    --depth_;
    value = Table(std::span(members_).subspan(first));
    members_.resize(first);
    return true;
  }

  bool ParseArray(Value& value) {
    if (++depth_ > JsonSerializer::mostNested) return false;
    ++at_;
    const std::size_t first = elements_.size();
    while (true) {
      if (!skipCommas()) return false;
      if (*at_ == ']') break;
      Value element;
      if (!ParseValue(element)) return false;
      elements_.push_back(std::move(element));
    }
    ++at_;
    --depth_;
    const auto begin = elements_.begin() + static_cast<std::ptrdiff_t>(first);
    value = List(std::move_iterator(begin), std::move_iterator(elements_.end()));
    elements_.resize(first);
    return true;
  }

  // Any character passes as the opening quote of a member's name.
  bool ParseString(std::string& text) {
    if (*at_++ != '"') skipFollowers();
    while (true) {
      const char* const run = at_;
      while (at_ != end_ && *at_ != '"' && *at_ != '\\') ++at_;
      if (at_ == end_) return false;
      text.append(run, at_);
      if (*at_++ == '"') return true;
      if (at_ == end_ || !ParseEscape(text)) return false;
    }
  }

  bool ParseEscape(std::string& text) {
    switch (*at_++) {
      case '"':
        text += '"';
        return true;
      case '\\':
        text += '\\';
        return true;
      case '/':
        text += '/';
        return true;
      case 'b':
        text += '\b';
        return true;
      case 'f':
        text += '\f';
        return true;
      case 'n':
        text += '\n';
        return true;
      case 'r':
        text += '\r';
        return true;
      case 't':
        text += '\t';
        return true;
      case 'u':
        break;
      default:
        skipFollowers();
        return true;  // dropped, and the backslash with it
    }
    if (end_ - at_ < 4) return false;
    unsigned unit = 0;
    const auto [stop, error] = std::from_chars(at_, at_ + 4, unit, 16);
    if (error != std::errc() || stop != at_ + 4) return false;
    at_ += 4;
    appendUnit(text, static_cast<char16_t>(unit));
    return true;
  }

  // A number that does not read stays as its text.
  void ParseNumber(Value& value) {
    const char* const start = at_;
    std::int64_t digits = 0;
    const bool negative = *at_ == '-';
    at_ += negative;
    while (at_ != end_ && isDigit(*at_) && at_ - start < 18) digits = digits * 10 + (*at_++ - '0');
    if (at_ != start + negative && (at_ == end_ || !isOfNumber(*at_))) {
      value = negative ? -digits : digits;
      return;
    }
    at_ = std::find_if_not(at_, end_, isOfNumber);
    const std::string_view token(start, at_);
    if (token.find('.') != token.npos) {
      if (const auto number = readNumber<float>(token)) return void(value = *number);
    } else {
      if (const auto number = readNumber<std::int64_t>(token)) return void(value = *number);
    }
    value = token;
  }

  const char* at_;
  const char* const end_;
  int depth_ = 0;
  // The members and elements of all containers that are still open, so that each is made in its full size.
  std::vector<Table::Member> members_;
  std::vector<Value> elements_;
};

class Writer {
 public:
  std::string text;

  bool SerializeValue(const Value& value, int depth = 0) {
    switch (value.kind()) {
      case Value::Kind::null:
        text += "null";
        return true;
      case Value::Kind::boolean:
        text += value.boolean() ? "true" : "false";
        return true;
      case Value::Kind::int32:
      case Value::Kind::int64:
        appendNumber(text, value.integer());
        return true;
      case Value::Kind::float32:
        SerializeNumber(static_cast<float>(value.number()));
        return true;
      case Value::Kind::float64:
        SerializeNumber(value.number());
        return true;
      case Value::Kind::text:
        SerializeString(value.text());
        return true;
      case Value::Kind::table:
        return depth < JsonSerializer::mostNested && SerializeObject(value.table(), depth + 1);
      case Value::Kind::list:
        return depth < JsonSerializer::mostNested && SerializeArray(value.list(), depth + 1);
    }
    return false;
  }

 private:
  bool SerializeObject(const Table& table, int depth) {
    text += '{';
    std::string_view separator;
    for (const auto& [name, value] : table) {
      text += std::exchange(separator, ", ");
      SerializeString(name);
      text += ':';
      if (!SerializeValue(value, depth)) return false;
    }
    text += '}';
    return true;
  }

  bool SerializeArray(const List& list, int depth) {
    text += '[';
    std::string_view separator;
    for (const Value& value : list) {
      text += std::exchange(separator, ", ");
      if (!SerializeValue(value, depth)) return false;
    }
    text += ']';
    return true;
  }

  void SerializeString(std::string_view string) {
    text += '"';
    while (!string.empty()) {
      const auto plain =
          std::ranges::find_if(string, [](char c) { return c < ' ' || c > '~' || c == '"' || c == '\\'; });
      const auto length = static_cast<std::size_t>(plain - string.begin());
      text += string.substr(0, length);
      string.remove_prefix(length);
      if (!string.empty()) SerializeCharacter(takeCharacter(string));
    }
    text += '"';
  }

  void SerializeCharacter(char32_t character) {
    switch (character) {
      case '"':
        text += "\\\"";
        return;
      case '\\':
        text += "\\\\";
        return;
      case '\b':
        text += "\\b";
        return;
      case '\t':
        text += "\\t";
        return;
      case '\n':
        text += "\\n";
        return;
      case '\f':
        text += "\\f";
        return;
      case '\r':
        text += "\\r";
        return;
      default:
        break;
    }
    if (character >= 0x10000) {
      SerializeUnit(0xD7C0 + (character >> 10));
      SerializeUnit(0xDC00 | (character & 0x3FF));
    } else {
      SerializeUnit(character);
    }
  }

  void SerializeUnit(char32_t unit) {
    text += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) text += "0123456789abcdef"[unit >> shift & 0xF];
  }

  // JSON has no word for a number that is not finite.
  template <class T>
  void SerializeNumber(T number) {
    if (std::isfinite(number)) {
      appendNumber(text, number);
    } else {
      text += "null";
    }
  }
};

}  // namespace

Value JsonSerializer::Decode(std::string_view text) {
  bool success;
  return Decode(text, success);
}

Value JsonSerializer::Decode(std::string_view text, bool& success) {
  Value value;
  success = Reader(text).ParseValue(value);
  return success ? value : Value();
}

Value JsonSerializer::Decode(std::span<const std::byte> bytes) {
  return Decode(std::string_view(decodeUtf8(bytes)));
}

std::optional<std::string> JsonSerializer::Encode(const Value& value) {
  Writer writer;
  if (writer.SerializeValue(value)) return std::move(writer.text);
  Log::error("a value that is nested more than {} times cannot be written as JSON", mostNested);
  return {};
}

bool JsonSerializer::IsNumeric(const Value& value) {
  return value.isNumber() || (value.isText() && readNumber<float>(value.text()));
}

}  // namespace quav
