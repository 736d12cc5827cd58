#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "json/json_object.h"

namespace quav {

class FileSystem;

// What has happened since the last full save, in files beside it: one record of JSON on each line. A record
// is in the file when `append` returns, and so outlives the program; a power cut may take it until the file
// has been synced. Full saves start a next file; once such a save is complete the earlier files are of no
// use.
class CommandJournal {
 public:
  CommandJournal() = default;
  CommandJournal(std::shared_ptr<FileSystem> files, std::string folder, int number);

  // When the disk refuses, the record waits for the next one, or for `retry`.
  void append(const JsonObject& record);
  void retry();
  void hold() { ++held_; }  // until it is released as often, records wait for each other
  void release();
  void startNext() { ++number_; }
  int number() const { return number_; }
  bool isRefused() const { return isRefused_; }  // by the disk, and nothing new is safe
  std::vector<std::string> takeUnsynced() { return std::exchange(unsynced_, {}); }  // in order

  // The records of this file and all later ones, in order, but for those that are damaged. An object over
  // nothing stands where a power cut has taken some.
  static std::vector<JsonObject> read(const FileSystem& files, const std::string& folder, int first);
  static int lastNumber(const FileSystem& files, const std::string& folder);  // -1 when there is no file
  static void removeBefore(const FileSystem& files, const std::string& folder, int number);

 private:
  std::string firstLine(int number) const;  // says how the file before it ends

  std::shared_ptr<FileSystem> files_;
  std::string folder_;
  int number_ = 0;
  int begun_ = -1;                        // the last file that has its first line
  std::map<int, std::string> unwritten_;  // by file
  std::vector<std::string> unsynced_;     // the files that may have grown
  int held_ = 0;
  bool isRefused_ = false;
};

}  // namespace quav
