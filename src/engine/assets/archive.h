#pragma once

#include <zip.h>

#include <cstddef>
#include <filesystem>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace quav {

// A zip file, for reading. Any thread may read from it.
class Archive {
 public:
  // All three throw FormatError when it is no sound zip file, or claims more than it can hold.
  explicit Archive(std::vector<std::byte> bytes);
  // Only what is read takes memory. Another file of that name changes nothing.
  explicit Archive(const std::filesystem::path& file);
  std::vector<std::byte> read(const std::string& name);
  std::size_t packedSize(const std::string& name);  // 0 when it is not there

 private:
  struct Close {
    void operator()(zip_t* zip) const { zip_discard(zip); }
  };

  void open(zip_source_t* source, zip_error_t& error);

  std::vector<std::byte> bytes_;  // empty when they stay in the file
  std::size_t size_;
  std::mutex mutex_;
  std::unique_ptr<zip_t, Close> zip_;
};

}  // namespace quav
