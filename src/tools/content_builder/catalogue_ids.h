#pragma once

#include <cstddef>
#include <filesystem>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "tools/content_builder/source_error.h"

namespace quav {

// Which definition has which id and name. Most kinds of the catalogue share their ids, since players hold all
// of them alike; the others count by themselves. Only recipes may share a name.
class CatalogueIds {
 public:
  // All definitions in a file of that kind. One that is no JSON adds what stands before the mistake.
  void add(std::string_view kind, const std::filesystem::path& file, std::span<const std::byte> text);

  // Each definition whose id or name somebody else had already.
  std::vector<SourceError> problems() const;

 private:
  struct Place {
    std::filesystem::path file;
    int line;
  };
  using Key = std::pair<std::string, std::string>;  // who counts together, and id or name as JSON
  std::map<Key, Place> places_;
  std::vector<std::pair<Key, Place>> repeated_;
};

}  // namespace quav
