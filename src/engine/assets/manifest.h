#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/assets/hash128.h"

namespace quav {

// What one build of the content consists of. It stays whole after its bundle is released.
class Manifest : public Asset {
 public:
  struct Entry {
    std::string name;  // the bundle's file name
    Hash128 hash;
    std::vector<std::string> dependencies;  // bundles whose assets its own files name
  };

  explicit Manifest(std::vector<Entry> bundles) : bundles_(std::move(bundles)) {}
  // Throws when the data is not of that shape.
  static std::shared_ptr<Manifest> read(const Value& value);
  Value write() const;

  const std::vector<Entry>& bundles() const { return bundles_; }
  Hash128 hash(std::string_view bundle) const;                                  // zero when unknown
  const std::vector<std::string>& dependencies(std::string_view bundle) const;  // none when unknown

 private:
  const Entry* find(std::string_view bundle) const;

  std::vector<Entry> bundles_;
};

}  // namespace quav
