#include "engine/assets/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>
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
  beside += unfinishedEnding;
  std::FILE* file = std::fopen(beside.c_str(), "wb");
  bool done = file && std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
  // The new name must not reach the disk before the bytes do, or a power cut leaves an empty file.
  done = done && std::fflush(file) == 0 && fsync(fileno(file)) == 0;
  if (file) done = std::fclose(file) == 0 && done;
  if (done) std::filesystem::rename(beside, path, failure);
  if (done && !failure) return;
  std::filesystem::remove(beside, failure);
  throw Error(path.string() + " cannot be written");
}

void appendToFile(const std::filesystem::path& path, std::span<const std::byte> bytes) {
  std::error_code ignored;
  std::filesystem::create_directories(path.parent_path(), ignored);
  const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
  const off_t before = lseek(file, 0, SEEK_END);
  const bool done = write(file, bytes.data(), bytes.size()) == std::ssize(bytes);
  const bool isWhole = done || before < 0 || ftruncate(file, before) == 0;
  if (file >= 0) close(file);
  if (!done) throw Error(path.string() + (isWhole ? " cannot be written" : " has been left damaged"));
}

}  // namespace quav
