#pragma once

#include <filesystem>

namespace quav {

// Holds the folder for data for one running game: two would overwrite each other's saves.
class DataFolder {
 public:
  // Throws Error while another game holds it. Clears away what a game that was killed left half written. An
  // empty path is no folder.
  explicit DataFolder(const std::filesystem::path& path);
  DataFolder(const DataFolder&) = delete;
  ~DataFolder();

 private:
  int lock_ = -1;
};

}  // namespace quav
