#pragma once

#include <filesystem>
#include <string>

namespace quav {

// Makes a bundle of each folder in `sources`. Beside them come a bundle of that manifest's name, which holds
// the manifest alone, and "bundles.json" with the size of each bundle. Only what changed is built. False when
// some sources are wrong; the log names them.
bool buildContent(const std::filesystem::path& sources, const std::filesystem::path& target,
                  const std::string& manifest);

}  // namespace quav
