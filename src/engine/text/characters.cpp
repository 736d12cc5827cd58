#include "engine/text/characters.h"

#include <unicode/brkiter.h>

#include <memory>

#include "base/error.h"

namespace quav {
namespace {

using Rules = std::unique_ptr<icu::BreakIterator>;

Rules rules(icu::BreakIterator* (*make)(const icu::Locale&, UErrorCode&)) {
  UErrorCode error = U_ZERO_ERROR;
  Rules made(make(icu::Locale::getRoot(), error));
  if (U_FAILURE(error)) throw Error("the rules for breaking texts are missing");
  return made;
}

std::vector<int> boundaries(icu::BreakIterator& rules, std::u16string_view text) {
  const icu::UnicodeString shared(false, text.data(), static_cast<int>(text.size()));  // does not copy
  rules.setText(shared);
  std::vector<int> found;
  for (int i = rules.first(); i != icu::BreakIterator::DONE; i = rules.next()) found.push_back(i);
  return found;
}

}  // namespace

std::vector<int> characterStarts(std::u16string_view text) {
  static thread_local const Rules characters = rules(icu::BreakIterator::createCharacterInstance);
  return boundaries(*characters, text);
}

std::vector<int> lineEnds(std::u16string_view text) {
  static thread_local const Rules lines = rules(icu::BreakIterator::createLineInstance);
  return boundaries(*lines, text);
}

}  // namespace quav
