#include "foundation/util/regular_expression.h"

#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <string>

#include "base/error.h"

namespace quav {
namespace {

template <class T, void (*release)(T*)>
struct Release {
  void operator()(T* object) const { release(object); }
};
template <class T, void (*release)(T*)>
using Owned = std::unique_ptr<T, Release<T, release>>;

PCRE2_SPTR8 units(std::string_view text) { return reinterpret_cast<PCRE2_SPTR8>(text.data()); }

}  // namespace

struct RegularExpression::Compiled {
  Owned<pcre2_code, pcre2_code_free> code;
  Owned<pcre2_match_data, pcre2_match_data_free> match;
  Owned<pcre2_match_context, pcre2_match_context_free> limits;
};

RegularExpression::RegularExpression(std::string_view pattern) {
  int error = 0;
  std::size_t place = 0;
  constexpr auto options = PCRE2_CASELESS | PCRE2_DOTALL | PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
  Compiled compiled;
  compiled.code.reset(pcre2_compile(units(pattern), pattern.size(), options, &error, &place, nullptr));
  if (!compiled.code) throw FormatError("this is no regular expression: " + std::string(pattern));
  compiled.match.reset(pcre2_match_data_create_from_pattern(compiled.code.get(), nullptr));
  compiled.limits.reset(pcre2_match_context_create(nullptr));
  pcre2_set_match_limit(compiled.limits.get(), 100'000);
  pcre2_set_heap_limit(compiled.limits.get(), 1024);  // in kilobytes
  compiled_ = std::make_unique<const Compiled>(std::move(compiled));
}

RegularExpression::RegularExpression(RegularExpression&&) noexcept = default;
RegularExpression::~RegularExpression() = default;

RegularExpression::Found RegularExpression::in(std::string_view text) const {
  const int result = pcre2_match(compiled_->code.get(), units(text), text.size(), 0, 0,
                                 compiled_->match.get(), compiled_->limits.get());
  if (result >= 0) return Found::yes;
  return result == PCRE2_ERROR_NOMATCH ? Found::no : Found::gaveUp;
}

std::string_view RegularExpression::Match::group(const char* name) const {
  const int number =
      pcre2_substring_number_from_name(compiled_.code.get(), reinterpret_cast<PCRE2_SPTR8>(name));
  if (number < 0) throw NotFoundError("the pattern has no group " + std::string(name));
  const std::size_t* const places = pcre2_get_ovector_pointer(compiled_.match.get()) + 2 * number;
  if (places[0] == PCRE2_UNSET) return {};
  return source_.substr(places[0], places[1] - places[0]);
}

std::string RegularExpression::replace(std::string_view text, std::string_view by) const {
  return replace(text, [by](const Match&) { return std::string(by); });
}

std::string RegularExpression::replace(std::string_view text,
                                       const std::function<std::string(const Match&)>& by) const {
  std::string made;
  std::size_t copied = 0, from = 0;
  while (from <= text.size()) {
    if (pcre2_match(compiled_->code.get(), units(text), text.size(), from, 0, compiled_->match.get(),
                    compiled_->limits.get()) <= 0) {
      break;
    }
    const std::size_t* const places = pcre2_get_ovector_pointer(compiled_->match.get());
    const std::size_t start = places[0], end = std::max(places[0], places[1]);
    made.append(text, copied, start - copied);
    made += by(Match(*compiled_, text, text.substr(start, end - start)));
    copied = from = end;
    if (start != end) continue;
    // After an empty match the search goes on behind the next character.
    do ++from;
    while (from < text.size() && (static_cast<unsigned char>(text[from]) & 0xC0) == 0x80);
  }
  return made += text.substr(std::min(copied, text.size()));
}

}  // namespace quav
