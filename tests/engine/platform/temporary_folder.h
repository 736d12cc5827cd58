/*
 * Makes a uniquely named folder and deletes it, contents included, when its object goes.
 */
#pragma once

#include <stdlib.h>

#include <filesystem>
#include <string>

namespace quav {

struct TemporaryFolder {
  TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "quav-XXXXXX").string();
    // Writes the unique name into this very buffer, so path is set afterwards.
    if (!mkdtemp(name.data())) throw std::filesystem::filesystem_error("no folder", {});
    path = name;
  }
  TemporaryFolder(const TemporaryFolder&) = delete;
  ~TemporaryFolder() { std::filesystem::remove_all(path); }

  std::filesystem::path path;
};

}  // namespace quav
