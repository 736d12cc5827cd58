#include "engine/text/markup.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "base/text.h"

namespace quav {
namespace {

std::optional<Color> readColor(std::u16string_view digits) {
  if (digits.size() != 6 && digits.size() != 8) return {};
  const std::string ascii(digits.begin(), digits.end());
  std::uint32_t number = 0;
  const auto [end, error] = std::from_chars(ascii.data(), ascii.data() + ascii.size(), number, 16);
  const bool isAscii = std::ranges::all_of(digits, [](char16_t unit) { return unit < 128; });
  if (error != std::errc() || end != ascii.data() + ascii.size() || !isAscii) return {};
  if (digits.size() == 6) number = number << 8 | 0xff;
  const auto part = [&](int shift) { return static_cast<float>(number >> shift & 0xff) / 255; };
  return Color{part(24), part(16), part(8), part(0)};
}

// Follows the brackets through a text.
class Reader {
 public:
  // Whether that was a bracket with a meaning.
  bool take(std::u16string_view inside) {
    if (inside == u"-") {
      if (!colors_.empty()) colors_.pop_back();
      look_.color = colors_.empty() ? std::nullopt : colors_.back();
      return true;
    }
    if (const auto color = readColor(inside)) {
      colors_.push_back(color);
      look_.color = color;
      return true;
    }
    const bool on = !inside.starts_with(u'/');
    if (!on) inside.remove_prefix(1);
    if (inside == u"s") return look_.strike = on, true;
    if (inside == u"u") return look_.underline = on, true;
    if (inside == u"b") return look_.bold = on, true;
    if (inside == u"i") return look_.italic = on, true;
    return false;
  }
  const MarkedText::Look& look() const { return look_; }

 private:
  MarkedText::Look look_;
  std::vector<std::optional<Color>> colors_;
};

}  // namespace

MarkedText readMarkup(std::string_view text, bool markup) {
  const std::u16string units = toUtf16(text);
  const std::u16string_view source = units;

  MarkedText made;
  made.text.reserve(source.size());
  made.looks.reserve(source.size());
  Reader reader;
  std::uint8_t look = 0;
  for (std::size_t i = 0; i < source.size(); ++i) {
    if (markup && source[i] == u'[') {
      const std::size_t end = source.substr(0, i + 10).find(u']', i);
      if (end != source.npos && reader.take(source.substr(i + 1, end - i - 1))) {
        const auto known = std::ranges::find(made.used, reader.look());
        const auto index = known - made.used.begin();
        // A text that runs out of looks keeps the last one; nobody could tell so many colours apart.
        if (index <= std::numeric_limits<std::uint8_t>::max()) {
          if (known == made.used.end()) made.used.push_back(reader.look());
          look = static_cast<std::uint8_t>(index);
        }
        i = end;
        continue;
      }
    }
    const char16_t unit = source[i] == u'\t' ? u' ' : source[i];
    if (unit < u' ' && unit != u'\n') continue;
    made.text += unit;
    made.looks.push_back(look);
  }
  return made;
}

std::string stripMarkup(std::string_view text) { return fromUtf16(readMarkup(text, true).text); }

// A control character is never seen, but no bracket with one has a meaning.
std::string withoutMarkup(std::string_view text) {
  std::string plain;
  for (const char letter : text) {
    plain += letter;
    if (letter == '[') plain += '\x01';
  }
  return plain;
}

}  // namespace quav
