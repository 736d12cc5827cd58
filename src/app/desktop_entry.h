#pragma once

#include <filesystem>

namespace quav {

// What tells the desktop of this user about the game: it then stands in the menu, and links into the game
// open it.
class DesktopEntry {
 public:
  // Below the folder where programs keep the user's data.
  explicit DesktopEntry(const std::filesystem::path& dataHome);

  void write(const std::filesystem::path& programFolder) const;  // in place of an older one
  void remove() const;

 private:
  std::filesystem::path file_;
};

}  // namespace quav
