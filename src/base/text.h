#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

namespace quav {

// Texts are UTF-8 in std::string, whose own comparison is the ordinal one (`Culture` has the one for
// readers). Files and servers count, hash and cut texts in UTF-16 units, which can leave half of a surrogate
// pair on its own. Such a half is kept, as the three bytes that UTF-8 would give it.

// Takes the first character off a text that is not empty. Bytes that are none give U+FFFD, once for each
// longest start of a character, as everybody else does it.
char32_t takeCharacter(std::string_view& text);
void appendCharacter(std::string& text, char32_t character);
// A second half joins the first one when that ends the text.
void appendUnit(std::string& text, char16_t unit);

std::u16string toUtf16(std::string_view text);
std::string fromUtf16(std::u16string_view units);
std::size_t utf16Length(std::string_view text);

// The text of bytes from outside: as above, but halves on their own are no characters there.
std::string decodeUtf8(std::span<const std::byte> bytes);

// Letter by letter, the same for every language.
std::string toLower(std::string_view text);
std::string toUpper(std::string_view text);

}  // namespace quav
