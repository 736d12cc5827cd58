#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/hash128.h"

namespace quav {

class AssetKinds;
class Value;
struct GlobalLookupData;

// The sources of one bundle.
class ContentFolder {
 public:
  // Reads all its files, in the order of their names.
  explicit ContentFolder(const std::filesystem::path& folder);

  const std::string& name() const { return name_; }
  Hash128 hash() const;
  std::set<std::string> assetPaths() const;
  // Every text in its JSON files, some of which are the paths of assets.
  std::set<std::string> texts() const;
  // Logs each text that names an asset which is nowhere, by file and line: "@ui/buton", and without the sign
  // whatever begins with the name of a folder. False when there are any.
  bool checkReferences(const GlobalLookupData& lookup,
                       const std::set<std::string, std::less<>>& folders) const;

  // The bytes of the bundle. Logs each source that is wrong, by file and line, and throws when there are any.
  std::vector<std::byte> build(const AssetKinds& kinds) const;

 private:
  void addVariants();
  // Logs what contradicts itself in the definitions, by file and line.
  bool checkCatalogue(const Value& catalogue) const;
  std::span<const std::byte> read(const std::string& path, const std::string& kind) const;

  struct Source {
    std::filesystem::path file;
    std::string path, kind;  // of the asset
    std::vector<std::byte> bytes;
  };

  std::string name_;
  std::vector<Source> sources_;
};

}  // namespace quav
