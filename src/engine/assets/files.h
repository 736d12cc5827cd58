#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string_view>
#include <vector>

namespace quav {

// Both throw Error, which names the file and says why. Any number of threads and programs may read and write
// one file at once: each read gives what one write has written. Without a file it throws NotFoundError.
std::vector<std::byte> readFile(const std::filesystem::path& path);
// With those above it, unless it cannot be made. A power cut takes none of them, nor what they hold.
void makeFolder(const std::filesystem::path& folder);
// The same, and nobody else on this machine may look into it. False when it stays open to them.
bool makePrivateFolder(const std::filesystem::path& folder);
// Makes missing folders. The file is written beside and renamed, so that whatever happens meanwhile leaves
// the old file or the new one.
void writeFile(const std::filesystem::path& path, std::span<const std::byte> bytes);
// Whole or not at all. What was added outlives the program from then on, but a power cut only after
// `syncFile`, which may take a while.
void appendToFile(const std::filesystem::path& path, std::span<const std::byte> bytes);
void syncFile(const std::filesystem::path& path);
// Ends the name of a file that is being written, or that was when the program ended.
constexpr std::string_view unfinishedEnding = ".unfinished";

}  // namespace quav
