#include "tools/content_builder/source_error.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

namespace quav {
namespace {

int lineOf(std::string_view text, std::string_view word) {
  const auto position = text.find(fmt::format("\"{}\"", word));
  const auto end =
      position == text.npos ? text.begin() : text.begin() + static_cast<std::ptrdiff_t>(position);
  return 1 + static_cast<int>(std::count(text.begin(), end, '\n'));
}

int lineIn(std::string_view message, std::string_view text) {
  constexpr std::string_view word = "line ";
  const auto start = message.find(word);
  if (start == message.npos) return lineOf(text, message.substr(message.rfind(' ') + 1));
  int line = 1;
  std::from_chars(message.data() + start + word.size(), message.data() + message.size(), line);
  return line;
}

}  // namespace

SourceError::SourceError(const std::filesystem::path& file, int line, std::string_view problem)
    : Error(fmt::format("{}:{}: {}", file.string(), line, problem)) {}

SourceError::SourceError(const std::filesystem::path& file, std::string_view text,
                         const std::exception& problem)
    : SourceError(file, lineIn(problem.what(), text), problem.what()) {}

SourceError SourceError::atWord(const std::filesystem::path& file, std::string_view text,
                                std::string_view word, std::string_view problem) {
  return {file, lineOf(text, word), problem};
}

}  // namespace quav
