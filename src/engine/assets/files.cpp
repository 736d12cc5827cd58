#include "engine/assets/files.h"

#include <fstream>

#include "base/error.h"

namespace quav {

std::vector<std::byte> readFile(const std::filesystem::path& path) {
  std::error_code failure;
  const auto size = std::filesystem::file_size(path, failure);
  std::ifstream file(path, std::ios::binary);
  if (failure || !file) throw Error(path.string() + " cannot be read");
  std::vector<std::byte> bytes(size);
  if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(size))) {
    throw Error(path.string() + " cannot be read to its end");
  }
  return bytes;
}

void writeFile(const std::filesystem::path& path, std::span<const std::byte> bytes) {
  std::error_code failure;
  std::filesystem::create_directories(path.parent_path(), failure);
  std::filesystem::path beside = path;
  beside += ".new";
  std::ofstream file(beside, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  file.close();
  if (file) std::filesystem::rename(beside, path, failure);
  if (!file || failure) throw Error(path.string() + " cannot be written");
}

}  // namespace quav
