#include "base/text.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>

namespace quav {
namespace {

constexpr char32_t replacement = 0xFFFD;

char32_t take(std::string_view& text, bool halvesAllowed) {
  const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(text[at]); };
  const unsigned char lead = byte(0);
  std::size_t length = 1;
  char32_t character = lead;
  if (lead >= 0x80) {
    length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // The second byte alone tells characters from overlong forms, halves and what lies beyond the last one.
    unsigned char low = 0x80, high = 0xBF;
    if (lead == 0xE0) low = 0xA0;
    if (lead == 0xED && !halvesAllowed) high = 0x9F;
    if (lead == 0xF0) low = 0x90;
    if (lead == 0xF4) high = 0x8F;
    character = lead & (0x7F >> length);
    const bool leads = lead >= 0xC2 && lead <= 0xF4;
    for (std::size_t at = 1; at < length; ++at) {
      if (!leads || at == text.size() || byte(at) < low || byte(at) > high) {
        text.remove_prefix(at);
        return replacement;
      }
      character = character << 6 | (byte(at) & 0x3F);
      low = 0x80, high = 0xBF;
    }
  }
  text.remove_prefix(length);
  return character;
}

template <class Change>
std::string changed(std::string_view text, Change change) {
  std::string result;
  result.reserve(text.size());
  while (!text.empty())
    appendCharacter(result, static_cast<char32_t>(change(static_cast<UChar32>(takeCharacter(text)))));
  return result;
}

}  // namespace

char32_t takeCharacter(std::string_view& text) { return take(text, true); }

void appendCharacter(std::string& text, char32_t character) {
  const auto append = [&](char32_t byte) { text += static_cast<char>(byte); };
  const auto appendRest = [&](int shift) { append(0x80 | (character >> shift & 0x3F)); };
  if (character < 0x80) {
    append(character);
  } else if (character < 0x800) {
    append(0xC0 | character >> 6), appendRest(0);
  } else if (character < 0x10000) {
    append(0xE0 | character >> 12), appendRest(6), appendRest(0);
  } else {
    append(0xF0 | character >> 18), appendRest(12), appendRest(6), appendRest(0);
  }
}

void appendUnit(std::string& text, char16_t unit) {
  if (U16_IS_TRAIL(unit) && text.size() >= 3) {
    std::string_view end = std::string_view(text).substr(text.size() - 3);
    const char32_t before = takeCharacter(end);
    if (end.empty() && U16_IS_LEAD(before)) {
      text.resize(text.size() - 3);
      return appendCharacter(text, U16_GET_SUPPLEMENTARY(before, unit));
    }
  }
  appendCharacter(text, unit);
}

std::u16string toUtf16(std::string_view text) {
  std::u16string units;
  units.reserve(text.size());
  while (!text.empty()) {
    const char32_t character = takeCharacter(text);
    if (character >= 0x10000) {
      units += static_cast<char16_t>(U16_LEAD(character));
      units += static_cast<char16_t>(U16_TRAIL(character));
    } else {
      units += static_cast<char16_t>(character);
    }
  }
  return units;
}

std::string fromUtf16(std::u16string_view units) {
  std::string text;
  text.reserve(units.size());
  for (const char16_t unit : units) appendUnit(text, unit);
  return text;
}

std::size_t utf16Length(std::string_view text) {
  std::size_t length = 0;
  while (!text.empty()) length += takeCharacter(text) >= 0x10000 ? 2 : 1;
  return length;
}

std::string decodeUtf8(std::span<const std::byte> bytes) {
  std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  std::string text;
  text.reserve(rest.size());
  while (!rest.empty()) appendCharacter(text, take(rest, false));
  return text;
}

std::string toLower(std::string_view text) { return changed(text, u_tolower); }
std::string toUpper(std::string_view text) { return changed(text, u_toupper); }

}  // namespace quav
