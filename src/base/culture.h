#pragma once

#include <unicode/uversion.h>

#include <memory>
#include <string>
#include <string_view>

U_NAMESPACE_BEGIN
class Collator;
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

  // For what machines read back: "." as decimal point and "," between groups.
  static const Culture& invariant();
  // The player's own; invariant until the program sets it. Set on the main thread, before others use it.
  static const Culture& current();
  static void setCurrent(const std::string& language);

 private:
  std::shared_ptr<const icu::Collator> collator_;
  std::string decimalPoint_, groupSeparator_;
};

}  // namespace quav
