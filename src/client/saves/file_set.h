#pragma once

#include <map>
#include <string>

#include "client/saves/whole_saves.h"
#include "engine/assets/hash128.h"

namespace quav {

// Writes those files of a save that are not on the disk as they should be. Used by one thread.
class FileSet {
 public:
  // Throws Error, and leaves each file old or new.
  void write(const FileSystem& disk, const std::string& folder, const SavedFiles& files);

 private:
  std::map<std::string, Hash128> written_;  // by path
};

}  // namespace quav
