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

// Whether the definitions go together: no two have the same id or name, and each key holds the same type of
// value. Most kinds of the catalogue share their ids, since players hold all of them alike; the others count
// by themselves. Only recipes may share a name. And what a quest counts can be kept.
class CatalogueCheck {
 public:
  // All definitions in a file of that kind. One that is no JSON adds what stands before the mistake.
  void add(std::string_view kind, const std::filesystem::path& file, std::span<const std::byte> text);

  // All of them, once everything has been added.
  std::vector<SourceError> problems() const;

 private:
  struct Place {
    std::filesystem::path file;
    int line;
  };
  using Key = std::pair<std::string, std::string>;  // who counts together, and id or name as JSON
  std::map<Key, Place> places_;
  std::vector<std::pair<Key, Place>> repeated_;
  struct Use {
    int count = 0;
    Place first;
  };
  std::map<Key, std::map<std::string, Use>> types_;  // of values, by kind and key
  std::vector<SourceError> others_;
};

}  // namespace quav
