#pragma once

#include <pugixml.hpp>
#include <string_view>

namespace quav {

// Declares in an Android app what paying in a store needs there. The groups of declarations are "common",
// "google", "google_service", "amazon", "samsung" and "storage", and "old_amazon", which can only be removed.
// An unknown group throws ArgumentError.
struct AndroidManifestMerger {
  static void addElements(pugi::xml_document& manifest, std::string_view group);  // that are missing
  static void removeElements(pugi::xml_document& manifest, std::string_view group);
};

}  // namespace quav
