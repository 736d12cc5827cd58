#pragma once

#include <memory>
#include <string_view>

namespace quav {

// A pattern that is looked for in texts, letters of either case alike. "." also stands for a line break.
class RegularExpression {
 public:
  // Throws FormatError when the pattern makes no sense.
  explicit RegularExpression(std::string_view pattern);
  RegularExpression(RegularExpression&&) noexcept;
  ~RegularExpression();

  enum class Found { no, yes, gaveUp };
  // Gives up on a text that would take long or much memory.
  Found in(std::string_view text) const;

 private:
  struct Compiled;
  std::unique_ptr<const Compiled> compiled_;
};

}  // namespace quav
