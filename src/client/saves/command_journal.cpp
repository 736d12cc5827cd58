#include "client/saves/command_journal.h"

#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "base/text.h"
#include "client/saves/numbered_files.h"
#include "client/saves/seal.h"
#include "foundation/files/file_system.h"
#include "json/json_builders.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

constexpr NumberedFiles journals{"journal-", ".log"};
constexpr const char *beforeKey = "before", *sizeKey = "size";

std::vector<std::byte> readBytes(const FileSystem& files, const std::string& folder, int number) {
  return files.read(journals.path(folder, number)).value_or(std::vector<std::byte>());
}

}  // namespace

// The last program may have ended before the disk was asked for what it wrote.
CommandJournal::CommandJournal(std::shared_ptr<FileSystem> files, std::string folder, int number)
    : files_(std::move(files)), folder_(std::move(folder)), number_(number) {
  for (const int earlier : journals.numbers(*files_, folder_))
    unsynced_.push_back(journals.path(folder_, earlier));
}

// A power cut may keep a file and take the end of the one before it, which nobody would miss.
std::string CommandJournal::firstLine(int number) const {
  const std::vector<int> all = journals.numbers(*files_, folder_);
  const auto next = std::ranges::lower_bound(all, number);
  if (next == all.begin()) return "";
  const int before = *std::prev(next);
  const std::int64_t size = std::ssize(readBytes(*files_, folder_, before));
  return sealedLine(JsonObjectBuilder().add(beforeKey, before).add(sizeKey, size).build().ToString()) + '\n';
}

void CommandJournal::append(const JsonObject& record) {
  unwritten_[number_] += sealedLine(record.ToString()) + '\n';
  retry();
}

void CommandJournal::retry() {
  if (!files_ || held_ > 0 || unwritten_.empty()) return;
  try {
    while (!unwritten_.empty()) {
      const auto& [number, text] = *unwritten_.begin();
      const std::string path = journals.path(folder_, number);
      const std::string all = number == begun_ ? text : firstLine(number) + text;
      files_->append(path, std::as_bytes(std::span(all)));
      begun_ = number;
      if (!contains(unsynced_, path)) unsynced_.push_back(path);
      unwritten_.erase(unwritten_.begin());
    }
    isRefused_ = false;
  } catch (const Error& failure) {
    // It may be this file alone that can grow no more.
    if (begun_ == number_) {
      auto rest = unwritten_.extract(number_);
      rest.key() = ++number_;
      unwritten_.insert(std::move(rest));
      return retry();
    }
    if (!std::exchange(isRefused_, true)) Log::error("{}", failure.what());  // once, not in every frame
  }
}

void CommandJournal::release() {
  --held_;
  retry();
}

std::vector<JsonObject> CommandJournal::read(const FileSystem& files, const std::string& folder, int first) {
  std::vector<JsonObject> records;
  std::map<int, std::int64_t> sizes;  // by file
  for (const int number : journals.numbers(files, folder)) {
    if (number < first) continue;
    const std::vector<std::byte> bytes = readBytes(files, folder, number);
    const std::string text = decodeUtf8(bytes);
    sizes[number] = std::ssize(bytes);
    // Behind the last end of a line stands at most what the program was writing when it ended.
    std::size_t begin = 0;
    for (std::size_t end; (end = text.find('\n', begin)) != text.npos; begin = end + 1) {
      const std::string_view line(text.data() + begin, end - begin);
      if (line.find('\0') != line.npos) {
        records.emplace_back();
        continue;
      }
      const Value record = sealOfLine(line) == Seal::broken ? Value() : JsonSerializer::Decode(line);
      if (!record.isTable()) {
        Log::error("a line of {} is damaged, and left out", journals.path(folder, number));
        continue;
      }
      const JsonObject json(record);
      if (!json.containsKey(beforeKey)) {
        records.push_back(json);
      } else if (const int before = json.getInt(beforeKey); before >= first) {
        if (sizes[before] < json.getJsonNumber(sizeKey).longValue()) records.emplace_back();
      }
    }
    if (text.find('\0', begin) != text.npos) records.emplace_back();
  }
  return records;
}

int CommandJournal::lastNumber(const FileSystem& files, const std::string& folder) {
  return journals.last(files, folder);
}
void CommandJournal::removeBefore(const FileSystem& files, const std::string& folder, int number) {
  journals.removeBefore(files, folder, number);
}

}  // namespace quav
