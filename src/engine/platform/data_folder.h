#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace quav {

// Holds the folder for data for one running game: two would overwrite each other's saves.
class DataFolder {
 public:
  // Throws Error while another game holds it. Clears away what a game that was killed left half written. An
  // empty path is no folder.
  explicit DataFolder(const std::filesystem::path& path);
  DataFolder(const DataFolder&) = delete;
  ~DataFolder();

  // Says something to the game that holds the folder, if one does and can hear it.
  static bool tell(const std::filesystem::path& path, const std::string& text);
  std::vector<std::string> hear();  // what was told since the last time

 private:
  void listen(const std::filesystem::path& path);

  int lock_ = -1, ear_ = -1;
};

}  // namespace quav
