#include "client/saves/numbered_files.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>

#include "foundation/files/file_system.h"

namespace quav {
namespace {

constexpr int mostFiles = 1'000'000'000;  // whatever has a higher number is not ours

}  // namespace

std::string NumberedFiles::path(const std::string& folder, int number) const {
  return fmt::format("{}/{}{}{}", folder, prefix, number, ending);
}

std::vector<int> NumberedFiles::numbers(const FileSystem& files, const std::string& folder) const {
  std::vector<int> found;
  for (const std::string& file : files.find(folder, fmt::format("{}*{}", prefix, ending), false)) {
    const std::size_t begin = file.rfind(prefix) + prefix.size();
    int number = 0;
    const bool isNumber =
        std::from_chars(file.data() + begin, file.data() + file.size(), number).ec == std::errc();
    if (isNumber && number >= 0 && number < mostFiles) found.push_back(number);
  }
  std::ranges::sort(found);
  return found;
}

int NumberedFiles::last(const FileSystem& files, const std::string& folder) const {
  const auto all = numbers(files, folder);
  return all.empty() ? -1 : all.back();
}

void NumberedFiles::removeBefore(const FileSystem& files, const std::string& folder, int number) const {
  for (const int old : numbers(files, folder)) {
    if (old < number) files.deleteFile(path(folder, old));
  }
}

}  // namespace quav
