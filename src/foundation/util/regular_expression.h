#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace quav {

// A pattern that is looked for in texts, letters of either case alike. "." also stands for a line break.
class RegularExpression {
  struct Compiled;

 public:
  // Throws FormatError when the pattern makes no sense.
  explicit RegularExpression(std::string_view pattern);
  RegularExpression(RegularExpression&&) noexcept;
  ~RegularExpression();

  enum class Found { no, yes, gaveUp };
  // Gives up on a text that would take long or much memory.
  Found in(std::string_view text) const;

  // One place in a text where the pattern fits.
  class Match {
   public:
    std::string_view text() const { return text_; }
    // What "(?<name>...)" in the pattern took; empty when it took nothing.
    std::string_view group(const char* name) const;

   private:
    friend class RegularExpression;
    const Compiled& compiled_;
    std::string_view source_, text_;
    Match(const Compiled& compiled, std::string_view source, std::string_view text)
        : compiled_(compiled), source_(source), text_(text) {}
  };
  // The text with another in place of each match, taken as it is. What would take long stays as it was.
  std::string replace(std::string_view text, std::string_view by) const;
  std::string replace(std::string_view text, const std::function<std::string(const Match&)>& by) const;

 private:
  std::unique_ptr<const Compiled> compiled_;
};

}  // namespace quav
