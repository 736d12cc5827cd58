#pragma once

#include <unicode/uversion.h>

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

U_NAMESPACE_BEGIN
class Collator;
class Locale;
U_NAMESPACE_END

namespace quav {

// How the people of one language sort texts and write numbers.
class Culture {
 public:
  // A language code such as "de" or "pt-BR"; one that nobody knows, and "", is like `invariant`.
  explicit Culture(const std::string& language);

  // Below, at or above 0, as `a` comes before, with or after `b` in a dictionary.
  int compare(std::string_view a, std::string_view b) const;
  const std::string& decimalPoint() const { return decimalPoint_; }
  const std::string& groupSeparator() const { return groupSeparator_; }
  // Of a month from 1 to 12, as it stands alone: "March".
  std::string monthName(int month) const;
  // Day, month and year in their usual short form, of a moment in milliseconds since 1970; the day is that of
  // Greenwich.
  std::string shortDate(std::int64_t calendarMillis) const;

  // For what machines read back: "." as decimal point and "," between groups.
  static const Culture& invariant();
  // The player's own; invariant until the program sets it. Set on the main thread, before others use it.
  static const Culture& current();
  static void setCurrent(const std::string& language);

 private:
  std::shared_ptr<const icu::Locale> locale_;
  std::shared_ptr<const icu::Collator> collator_;
  std::string decimalPoint_, groupSeparator_;
};

}  // namespace quav
