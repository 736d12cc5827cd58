#include "json/json_serializer.h"

#include <algorithm>
#include <array>
#include <bit>
#include <charconv>
#include <cmath>
#include <cstring>
#include <iterator>
#include <memory>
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
        const std::optional<std::string_view> text = ParseString();
        if (text) value = *text;
        return text.has_value();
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
      const std::optional<std::string_view> name = ParseString();
      if (!name) return false;
      Table::Member member{Name(*name), Value()};
      EatWhitespace();
      if (at_ == end_ || *at_ != ':') return false;
      ++at_;
      if (!ParseValue(member.second)) return false;
      members_.push_back(std::move(member));
    }
    ++at_;
    --depth_;
    value = Table(std::span(members_).subspan(first));
    members_.erase(members_.begin() + static_cast<std::ptrdiff_t>(first), members_.end());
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

  // Any character passes as the opening quote of a member's name. What it gives is good until the next text.
  std::optional<std::string_view> ParseString() {
    if (*at_++ != '"') skipFollowers();
    const char* run = at_;
    if (!skipPlain()) return {};
    if (*at_ == '"') return std::string_view(run, at_++);
    unescaped_.clear();
    while (true) {
      unescaped_.append(run, at_);
      if (*at_++ == '"') return unescaped_;
      if (at_ == end_ || !ParseEscape(unescaped_)) return {};
      run = at_;
      if (!skipPlain()) return {};
    }
  }
  // To the next quote or backslash.
  bool skipPlain() {
    while (at_ != end_ && *at_ != '"' && *at_ != '\\') ++at_;
    return at_ != end_;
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
    // Both numbers fit a float without loss, and so their quotient is the nearest one that there is.
    if (at_ != end_ && *at_ == '.' && at_ != start + negative && digits < 1 << 24) {
      static constexpr float powers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10};
      const char* const point = at_++;
      while (at_ != end_ && isDigit(*at_) && digits < 1 << 24) digits = digits * 10 + (*at_++ - '0');
      const std::ptrdiff_t decimals = at_ - point - 1;
      if (digits <= 1 << 24 && decimals < std::ssize(powers) && (at_ == end_ || !isOfNumber(*at_))) {
        const float number = static_cast<float>(digits) / powers[decimals];
        value = negative ? -number : number;
        return;
      }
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
  std::string unescaped_;
  // The members and elements of all containers that are still open, so that each is made in its full size.
  std::vector<Table::Member> members_;
  std::vector<Value> elements_;
};

// The characters that a text holds as they are.
constexpr auto isPlain = [] {
  std::array<bool, 256> plain{};
  for (int c = ' '; c <= '~'; ++c) plain[static_cast<std::size_t>(c)] = c != '"' && c != '\\';
  return plain;
}();

class Writer {
 public:
  bool SerializeValue(const Value& value, int depth = 0) {
    switch (value.kind()) {
      case Value::Kind::null:
        write("null");
        return true;
      case Value::Kind::boolean:
        value.boolean() ? write("true") : write("false");
        return true;
      case Value::Kind::int32:
      case Value::Kind::int64:
        SerializeNumber(value.integer());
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

  std::string take() { return {text_.characters.get(), out_}; }

 private:
  // Where texts are put together. It stays for the next one, because fresh memory costs more than the
  // writing.
  struct Scratch {
    std::unique_ptr<char[]> characters;
    std::size_t size = 0;
  };
  static Scratch& scratch() {
    thread_local Scratch scratch;
    constexpr std::size_t mostKept = 16 << 20;
    if (scratch.size > mostKept) scratch = {};
    return scratch;
  }

  // Where the next characters go. There is room for that many; `out_` is then set behind those written.
  char* room(std::size_t most) {
    if (static_cast<std::size_t>(end_ - out_) < most) grow(most);
    return out_;
  }
  void grow(std::size_t least) {
    const auto length = static_cast<std::size_t>(out_ - text_.characters.get());
    const std::size_t size = std::max(length + least, std::max<std::size_t>(text_.size * 2, 4096));
    auto larger = std::make_unique_for_overwrite<char[]>(size);
    if (length > 0) std::memcpy(larger.get(), text_.characters.get(), length);
    text_ = {std::move(larger), size};
    out_ = text_.characters.get() + length;
    end_ = text_.characters.get() + size;
  }
  void write(std::string_view plain) { out_ = std::ranges::copy(plain, room(plain.size())).out; }
  template <std::size_t N>
  void write(const char (&plain)[N]) {
    std::memcpy(room(N - 1), plain, N - 1);
    out_ += N - 1;
  }

  bool SerializeObject(const Table& table, int depth) {
    write("{");
    bool first = true;
    for (const auto& member : table.members()) member.second.prefetch();
    for (const auto& [name, value] : table.members()) {
      char* out = room(quotedLength(name) + 3);
      if (!std::exchange(first, false)) *out++ = ',', *out++ = ' ';
      out = quote(out, name);
      *out++ = ':';
      out_ = out;
      if (!SerializeValue(value, depth)) return false;
    }
    write("}");
    return true;
  }

  bool SerializeArray(const List& list, int depth) {
    write("[");
    bool first = true;
    for (const Value& value : list) value.prefetch();
    for (const Value& value : list) {
      constexpr std::ptrdiff_t ahead = 2;
      if (&list.back() - &value >= ahead) (&value)[ahead].prefetchContent();
      if (!std::exchange(first, false)) write(", ");
      if (!SerializeValue(value, depth)) return false;
    }
    write("]");
    return true;
  }

  void SerializeString(std::string_view string) { out_ = quote(room(quotedLength(string)), string); }

  // At the most.
  static std::size_t quotedLength(std::string_view string) {
    constexpr std::size_t longestEscape = 6;  // of one byte
    return string.size() * longestEscape + 2;
  }

  static char* quote(char* out, std::string_view string) {
    *out++ = '"';
    for (const char *at = string.data(), *const end = at + string.size(); at != end;) {
      while (end - at >= 8) {
        std::uint64_t eight;
        std::memcpy(&eight, at, 8);
        std::memcpy(out, &eight, 8);
        const int plain = plainOf(eight);
        at += plain, out += plain;
        if (plain < 8) break;
      }
      if (at == end) break;
      if (isPlain[static_cast<unsigned char>(*at)]) {
        *out++ = *at++;
      } else {
        std::string_view rest(at, end);
        out = escape(out, takeCharacter(rest));
        at = rest.data();
      }
    }
    *out++ = '"';
    return out;
  }

  // How many of eight characters come before the first one that needs an escape.
  static int plainOf(std::uint64_t eight) {
    constexpr std::uint64_t each = 0x0101010101010101, high = 0x80 * each;
    const auto has = [&](std::uint64_t character) {
      const std::uint64_t same = eight ^ character * each;
      return (same - each) & ~same;
    };
    // A borrow can mark a character wrongly, but only behind one that is marked rightly.
    const std::uint64_t belowSpace = (eight - 0x20 * each) & ~eight;
    return std::countr_zero((eight | belowSpace | has('"') | has('\\') | has(0x7f)) & high) / 8;
  }

  static char* escape(char* out, char32_t character) {
    constexpr std::string_view characters = "\"\\\b\t\n\f\r", letters = "\"\\btnfr";
    *out++ = '\\';
    if (character < 0x80) {
      if (const auto at = characters.find(static_cast<char>(character)); at != characters.npos) {
        *out++ = letters[at];
        return out;
      }
    }
    if (character >= 0x10000) {  // as a pair of halves
      out = unit(out, 0xD7C0 + (character >> 10));
      *out++ = '\\';
      character = 0xDC00 | (character & 0x3FF);
    }
    return unit(out, character);
  }
  static char* unit(char* out, char32_t unit) {
    *out++ = 'u';
    for (int shift = 12; shift >= 0; shift -= 4) *out++ = "0123456789abcdef"[unit >> shift & 0xF];
    return out;
  }

  void SerializeNumber(std::int64_t number) {
    constexpr std::size_t longest = 20;
    char* out = room(longest);
    out_ = std::to_chars(out, out + longest, number).ptr;
  }
  // JSON has no word for a number that is not finite.
  template <std::floating_point T>
  void SerializeNumber(T number) {
    std::isfinite(number) ? write(numberText(number)) : write("null");
  }

  Scratch& text_ = scratch();
  char* out_ = text_.characters.get();
  char* end_ = out_ + text_.size;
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
  if (writer.SerializeValue(value)) return writer.take();
  Log::error("a value that is nested more than {} times cannot be written as JSON", mostNested);
  return {};
}

bool JsonSerializer::IsNumeric(const Value& value) {
  return value.isNumber() || (value.isText() && readNumber<float>(value.text()));
}

}  // namespace quav
