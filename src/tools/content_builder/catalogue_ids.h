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

// Which definition has which id. Most kinds of the catalogue share their ids, since players hold all of them
// alike; the others count by themselves.
class CatalogueIds {
 public:
  // All definitions in a file of that kind. Returns what is wrong: each id that somebody else has already.
  std::vector<SourceError> add(std::string_view kind, const std::filesystem::path& file,
                               std::span<const std::byte> text);

 private:
  struct Place {
    std::filesystem::path file;
    int line;
  };
  std::map<std::pair<std::string, std::string>, Place> places_;  // by who counts together, and id
};

}  // namespace quav
