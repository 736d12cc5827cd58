#pragma once

#include <string>
#include <utility>
#include <vector>

#include "client/saves/numbered_files.h"
#include "json/json_object.h"

namespace quav {

class FileSystem;

using SavedFiles = std::vector<std::pair<std::string, JsonObject>>;  // by name

// Each full save in one file, "whole-12.save", which the journal of that number continues. So it is there
// whole or not at all, whereas its pieces are written one after the other. The one before it stays too, with
// its journal: when either is damaged, the other leads to the same player.
struct WholeSaves {
  static constexpr NumberedFiles files{"whole-", ".save"};
  // Older versions had one such file, and only while they wrote the pieces.
  static constexpr const char* former = "/unfinished.sav";

  static void write(const FileSystem& disk, const std::string& folder, int number, const SavedFiles& save);
  // Throws Error when it is not as it was written.
  static SavedFiles read(const FileSystem& disk, const std::string& path);
  // Keeps the newest two, and gives the number of the first journal that they need.
  static int removeOld(const FileSystem& disk, const std::string& folder);
};

}  // namespace quav
