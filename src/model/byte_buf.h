#pragma once

#include <cstdint>

namespace quav {

// Bytes that somebody else keeps, read in the order in which they were written.
class IByteBuf {
 public:
  virtual ~IByteBuf() = default;
  virtual void writeInt(std::int32_t value) = 0;
  virtual std::int32_t readInt() = 0;
  virtual void writeLong(std::int64_t value) = 0;
  virtual std::int64_t readLong() = 0;
};

}  // namespace quav
