#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <vector>

#include "base/value.h"
#include "engine/assets/asset.h"

namespace quav {

// A file as it is: a song, a word list, a text.
class BytesAsset : public Asset {
 public:
  explicit BytesAsset(std::vector<std::byte> bytes) : bytes_(std::move(bytes)) {}

  std::span<const std::byte> bytes() const { return bytes_; }
  std::string_view text() const { return {reinterpret_cast<const char*>(bytes_.data()), bytes_.size()}; }

 protected:
  void releaseContent() override { bytes_ = {}; }

 private:
  std::vector<std::byte> bytes_;
};

// What a JSON file says.
class DataAsset : public Asset {
 public:
  explicit DataAsset(Value value) : value_(std::move(value)) {}

  const Value& value() const { return value_; }

 protected:
  void releaseContent() override { value_ = {}; }

 private:
  Value value_;
};

}  // namespace quav
