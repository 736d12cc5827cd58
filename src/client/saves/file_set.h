#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "json/json_object.h"

namespace quav {

class FileSystem;

// Writes the files of a save that are not on the disk as they should be. Used by one thread.
class FileSet {
 public:
  using Files = std::vector<std::pair<std::string, JsonObject>>;  // by name

  // Throws Error, and leaves each file old or new.
  void write(const FileSystem& disk, const std::string& folder, const Files& files);
  // The same, but whatever happens, `finish` later finds all of them old or makes all of them new.
  void writeTogether(const FileSystem& disk, const std::string& folder, const Files& files);
  // Gives, by path, what has to be read in place of the files when the disk refuses to take it.
  static std::map<std::string, JsonObject> finish(const FileSystem& disk, const std::string& folder);

 private:
  std::map<std::string, std::size_t> written_;  // a hash of each text, by path
};

}  // namespace quav
