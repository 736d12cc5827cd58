#include "base/culture.h"

#include <unicode/coll.h>
#include <unicode/dcfmtsym.h>

#include "base/error.h"

namespace quav {
namespace {

Culture& currentCulture() {
  static Culture culture("");
  return culture;
}

}  // namespace

Culture::Culture(const std::string& language) {
  UErrorCode status = U_ZERO_ERROR;
  icu::Locale locale = icu::Locale::forLanguageTag(language, status);
  if (U_FAILURE(status) || locale.isBogus()) {
    locale = icu::Locale::getRoot();
    status = U_ZERO_ERROR;
  }
  collator_.reset(icu::Collator::createInstance(locale, status));
  const icu::DecimalFormatSymbols symbols(locale, status);
  if (U_FAILURE(status)) throw Error("the language data of ICU cannot be read");
  symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol).toUTF8String(decimalPoint_);
  symbols.getConstSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol).toUTF8String(groupSeparator_);
}

int Culture::compare(std::string_view a, std::string_view b) const {
  UErrorCode status = U_ZERO_ERROR;
  return collator_->compareUTF8(icu::StringPiece(a), icu::StringPiece(b), status);
}

const Culture& Culture::invariant() {
  static const Culture culture("");
  return culture;
}

const Culture& Culture::current() { return currentCulture(); }
void Culture::setCurrent(const std::string& language) { currentCulture() = Culture(language); }

}  // namespace quav
