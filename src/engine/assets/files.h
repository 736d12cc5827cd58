#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <vector>

namespace quav {

// Both throw Error, naming the file.
std::vector<std::byte> readFile(const std::filesystem::path& path);
// Makes missing folders. The file is written beside and renamed, so that nobody ever sees half of it.
void writeFile(const std::filesystem::path& path, std::span<const std::byte> bytes);

}  // namespace quav
