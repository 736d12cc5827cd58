#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "foundation/content/lookup_data.h"

namespace quav {

// The bundle that tells the game which bundle holds which asset. An optional file delivery.json among the
// folders of the content gives the version of the whole, and what is special about some bundles.
class MasterBundle {
 public:
  explicit MasterBundle(const std::filesystem::path& sources);

  // A built bundle, by the names of its folder and its file.
  void add(const std::string& folder, const std::string& file, std::span<const std::byte> bundle);
  // Throws SourceError when delivery.json speaks of a folder that was not added.
  std::vector<std::byte> write() const;

  const GlobalLookupData& lookup() const { return lookup_; }

 private:
  struct Settings : GlobalBundleData::BundleProperty {
    bool preload = false;
    static void describe(TypeBuilder<Settings>& type);
  };

  std::filesystem::path file_;
  std::string text_;
  OrderedMap<std::string, Settings> settings_;  // by folder
  GlobalLookupData lookup_;
  GlobalBundleData properties_;
};

}  // namespace quav
