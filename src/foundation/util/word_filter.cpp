#include "foundation/util/word_filter.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "base/text.h"

namespace quav {
namespace {

// Lines end at CR, LF or both together.
std::vector<std::string_view> linesOf(const std::shared_ptr<BytesAsset>& file) {
  std::vector<std::string_view> lines;
  std::string_view text = file ? file->text() : std::string_view();
  while (!text.empty()) {
    const auto end = std::min(text.find_first_of("\r\n"), text.size());
    lines.push_back(text.substr(0, end));
    text.remove_prefix(end);
    text.remove_prefix(text.starts_with("\r\n") ? 2 : text.empty() ? 0 : 1);
  }
  return lines;
}

}  // namespace

void WordFilter::OnStarted() {
  for (const std::string_view line : linesOf(acceptedWords)) properNouns_.push_back(toLower(line));
  for (const std::string_view line : linesOf(wordsFile)) {
    try {
      patterns_.emplace_back(line);
    } catch (const FormatError& error) {
      Log::error("The word filter goes without a line: {}", error.what());
    }
  }
}

bool WordFilter::IsBadString(std::string_view words) const {
  if (contains(properNouns_, toLower(words))) return false;
  // A text that keeps a pattern busy for too long is none that anybody needs.
  return std::ranges::any_of(patterns_, [&](const RegularExpression& pattern) {
    return pattern.in(words) != RegularExpression::Found::no;
  });
}

}  // namespace quav
