#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "base/type.h"

namespace quav {

// Says for each tag which log lines are written. A tag that is not listed is written in full.
struct TagSettings {
  // Bits, added up to what a tag lets through.
  enum Level { None = 0, Info = 2, Warning = 4, Error = 8, Exception = 32 };

  struct Tag {
    std::string name;
    int level = None;
    bool showLabel = true;  // the tag in front of the line

    static void describe(TypeBuilder<Tag>& type) { type.fields<&Tag::name, &Tag::level, &Tag::showLabel>(); }
  };

  std::vector<Tag> settings;

  static void describe(TypeBuilder<TagSettings>& type) { type.field("settings", &TagSettings::settings); }

  // Of two entries with the same name the later one counts.
  bool canLog(std::string_view tag, Level level, bool& showLabel) const {
    showLabel = true;
    const auto isIt = [&](const Tag& entry) { return entry.name == tag; };
    const auto entry = std::find_if(settings.rbegin(), settings.rend(), isIt);
    if (entry == settings.rend()) return true;
    showLabel = entry->showLabel;
    return (entry->level & level) != 0;
  }
};

}  // namespace quav
