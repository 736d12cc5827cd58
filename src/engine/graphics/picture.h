#pragma once

#include <cstddef>
#include <filesystem>
#include <optional>
#include <span>
#include <vector>

#include "engine/graphics/vertex.h"

namespace quav {

// Pixels in memory. The first row is the lowest.
struct Picture {
  IVec2 size{0};
  std::vector<Color32> pixels;

  Color32& at(int x, int y) { return pixels.at(static_cast<std::size_t>(y) * size.x + x); }
  const Color32& at(int x, int y) const { return pixels.at(static_cast<std::size_t>(y) * size.x + x); }
  friend bool operator==(const Picture&, const Picture&) = default;
};

// Nothing, and a line in the log, when the bytes are no sound PNG picture. Safe on any thread.
std::optional<Picture> decodePng(std::span<const std::byte> bytes);
// The same for the size alone, which stands at the beginning.
std::optional<IVec2> sizeOfPng(std::span<const std::byte> bytes);
std::vector<std::byte> encodePng(const Picture& picture);
// Throws when the file cannot be written.
void writePng(const Picture& picture, const std::filesystem::path& path);

}  // namespace quav
