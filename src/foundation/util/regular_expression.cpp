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
  compiled.match.reset(pcre2_match_data_create(1, nullptr));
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

}  // namespace quav
