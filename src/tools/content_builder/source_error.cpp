#include "tools/content_builder/source_error.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

namespace quav {
namespace {

int lineIn(std::string_view message) {
  constexpr std::string_view word = "line ";
  const auto start = message.find(word);
  int line = 1;
  if (start != message.npos) std::from_chars(message.data() + start + word.size(), message.end(), line);
  return line;
}

}  // namespace

SourceError::SourceError(const std::filesystem::path& file, int line, std::string_view problem)
    : Error(fmt::format("{}:{}: {}", file.string(), line, problem)) {}

SourceError::SourceError(const std::filesystem::path& file, const std::exception& problem)
    : SourceError(file, lineIn(problem.what()), problem.what()) {}

SourceError SourceError::atWord(const std::filesystem::path& file, std::string_view text,
                                std::string_view word, std::string_view problem) {
  const auto position = text.find(fmt::format("\"{}\"", word));
  const auto end =
      position == text.npos ? text.begin() : text.begin() + static_cast<std::ptrdiff_t>(position);
  return {file, 1 + static_cast<int>(std::count(text.begin(), end, '\n')), problem};
}

}  // namespace quav
