#include "base/culture.h"

#include <unicode/coll.h>
#include <unicode/datefmt.h>
#include <unicode/dcfmtsym.h>
#include <unicode/dtfmtsym.h>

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
  locale_ = std::make_shared<icu::Locale>(locale);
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

std::string Culture::monthName(int month) const {
  UErrorCode status = U_ZERO_ERROR;
  // Without a language months only have numbers, such as "M07".
  const bool isNamed = *locale_ != icu::Locale::getRoot();
  const icu::DateFormatSymbols symbols(isNamed ? *locale_ : icu::Locale::getEnglish(), status);
  std::int32_t count = 0;
  const icu::UnicodeString* names =
      symbols.getMonths(count, icu::DateFormatSymbols::STANDALONE, icu::DateFormatSymbols::WIDE);
  if (month < 1 || month > count) throw RangeError("there is no such month");
  std::string name;
  return names[month - 1].toUTF8String(name);
}

std::string Culture::shortDate(std::int64_t calendarMillis) const {
  // English letters are dated with the day first.
  const bool isEnglish = *locale_ == icu::Locale::getEnglish();
  const std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateInstance(
      icu::DateFormat::kShort, isEnglish ? icu::Locale::getUK() : *locale_));
  if (!format) throw Error("the language data of ICU cannot be read");
  format->setTimeZone(*icu::TimeZone::getGMT());
  icu::UnicodeString text;
  std::string date;
  return format->format(static_cast<UDate>(calendarMillis), text).toUTF8String(date);
}

const Culture& Culture::invariant() {
  static const Culture culture("");
  return culture;
}

const Culture& Culture::current() { return currentCulture(); }
void Culture::setCurrent(const std::string& language) { currentCulture() = Culture(language); }

}  // namespace quav
