#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <utility>

#include "base/error.h"

namespace quav {

// Something wrong with a source file of the content: "content/ui/sprites.json:12: ...".
struct SourceError : Error {
  SourceError(const std::filesystem::path& file, int line, std::string_view problem);

  // What a reader of files said: in the line that it names, or that of the word with which it ends, as in
  // "Partial has no field raito"; else in the first one.
  SourceError(const std::filesystem::path& file, std::string_view text, const std::exception& problem);

  // In the line where the quoted word first stands; the first line when it is nowhere.
  static SourceError atWord(const std::filesystem::path& file, std::string_view text, std::string_view word,
                            std::string_view problem);
};

// The same from code that knows the data but not the file: the word tells the line.
struct WordError : Error {
  WordError(std::string word, const std::string& problem) : Error(problem), word(std::move(word)) {}
  std::string word;
};

}  // namespace quav
