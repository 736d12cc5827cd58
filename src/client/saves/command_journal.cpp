#include "client/saves/command_journal.h"

#include "base/containers.h"
#include "base/log.h"
#include "base/text.h"
#include "client/saves/numbered_files.h"
#include "client/saves/seal.h"
#include "foundation/files/file_system.h"
#include "json/json_serializer.h"

namespace quav {
namespace {

constexpr NumberedFiles journals{"journal-", ".log"};

}  // namespace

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
      files_->append(path, std::as_bytes(std::span(text)));
      if (!contains(unsynced_, path)) unsynced_.push_back(path);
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
  for (const int number : journals.numbers(files, folder)) {
    const auto bytes = number < first ? std::nullopt : files.read(journals.path(folder, number));
    const std::string text = bytes ? decodeUtf8(*bytes) : "";
    // Behind the last end of a line stands at most what the program was writing when it ended.
    for (std::size_t begin = 0, end; (end = text.find('\n', begin)) != text.npos; begin = end + 1) {
      const std::string_view line(text.data() + begin, end - begin);
      // A power cut has left a gap. What comes after it has never happened without what was there.
      if (line.find('\0') != line.npos) break;
      const Value record = sealOfLine(line) == Seal::broken ? Value() : JsonSerializer::Decode(line);
      if (record.isTable()) {
        records.emplace_back(record);
      } else {
        Log::error("a line of {} is damaged, and left out", journals.path(folder, number));
      }
    }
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
