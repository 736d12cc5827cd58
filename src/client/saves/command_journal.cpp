#include "client/saves/command_journal.h"

#include <algorithm>
#include <charconv>
#include <ranges>

#include "base/log.h"
#include "base/text.h"
#include "foundation/files/file_system.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

constexpr std::string_view prefix = "journal-", ending = ".log";
constexpr int mostFiles = 1'000'000'000;  // whatever has a higher number is not ours

std::string fileOf(const std::string& folder, int number) {
  return fmt::format("{}/{}{}{}", folder, prefix, number, ending);
}

std::vector<int> numbers(const FileSystem& files, const std::string& folder) {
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

}  // namespace

void CommandJournal::append(const JsonObject& record) {
  unwritten_[number_] += record.ToString() + '\n';
  retry();
}

void CommandJournal::retry() {
  if (!files_ || held_ > 0 || unwritten_.empty()) return;
  try {
    while (!unwritten_.empty()) {
      const auto& [number, text] = *unwritten_.begin();
      files_->append(fileOf(folder_, number), std::as_bytes(std::span(text)));
      unwritten_.erase(unwritten_.begin());
    }
    isRefused_ = false;
  } catch (const Error& failure) {
    if (!std::exchange(isRefused_, true)) Log::error("{}", failure.what());  // once, not in every frame
  }
}

void CommandJournal::release() {
  --held_;
  retry();
}

std::vector<JsonObject> CommandJournal::read(const FileSystem& files, const std::string& folder, int first) {
  std::vector<JsonObject> records;
  for (const int number : numbers(files, folder)) {
    const auto bytes = number < first ? std::nullopt : files.read(fileOf(folder, number));
    const std::string text = bytes ? decodeUtf8(*bytes) : "";
    // Behind the last end of a line stands at most what the program was writing when it ended.
    for (std::size_t begin = 0, end; (end = text.find('\n', begin)) != text.npos; begin = end + 1) {
      const Value record = JsonSerializer::Decode(text.substr(begin, end - begin));
      if (record.isTable()) records.emplace_back(record);
    }
  }
  return records;
}

int CommandJournal::lastNumber(const FileSystem& files, const std::string& folder) {
  const auto all = numbers(files, folder);
  return all.empty() ? -1 : all.back();
}

void CommandJournal::removeBefore(const FileSystem& files, const std::string& folder, int number) {
  for (const int old : numbers(files, folder)) {
    if (old < number) files.deleteFile(fileOf(folder, old));
  }
}

}  // namespace quav
