#pragma once

#include <zip.h>

#include <cstddef>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace quav {

// A zip file in memory, for reading. Any thread may read from it.
class Archive {
 public:
  // Both throw FormatError when the bytes are no sound zip file, or claim more than they can hold.
  explicit Archive(std::vector<std::byte> bytes);
  std::vector<std::byte> read(const std::string& name);
  std::size_t packedSize(const std::string& name);  // 0 when it is not there

 private:
  struct Close {
    void operator()(zip_t* zip) const { zip_discard(zip); }
  };

  std::vector<std::byte> bytes_;
  std::mutex mutex_;
  std::unique_ptr<zip_t, Close> zip_;
};

}  // namespace quav
