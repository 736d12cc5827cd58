#include "engine/graphics/picture.h"

#include <png.h>

#include "base/error.h"
#include "base/log.h"
#include "engine/assets/files.h"

namespace quav {
namespace {

// No graphics card that we support takes more.
constexpr unsigned largestSide = 8192;
// At four bytes each they fill 64 MB, and a few kilobytes in a bundle can promise any number.
constexpr std::uint64_t mostPixels = 4096 * 4096;

struct PngImage : png_image {
  PngImage() : png_image{} { version = PNG_IMAGE_VERSION; }
  PngImage(const PngImage&) = delete;
  ~PngImage() { png_image_free(this); }
};

std::nullopt_t refused(const char* reason) {
  Log::error("a PNG picture was refused: {}", reason);
  return std::nullopt;
}

// Reads as far as the size. None when that was refused.
std::optional<IVec2> begin(PngImage& image, std::span<const std::byte> bytes) {
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return refused(image.message);
  const bool isLong = image.width > largestSide || image.height > largestSide;
  if (isLong || std::uint64_t{image.width} * image.height > mostPixels) return refused("it is too large");
  return IVec2(image.width, image.height);
}

}  // namespace

std::optional<IVec2> sizeOfPng(std::span<const std::byte> bytes) {
  PngImage image;
  return begin(image, bytes);
}

std::optional<Picture> decodePng(std::span<const std::byte> bytes) {
  PngImage image;
  const auto size = begin(image, bytes);
  if (!size) return std::nullopt;
  image.format = PNG_FORMAT_RGBA;
  Picture picture{*size, {}};
  picture.pixels.resize(std::size_t{image.width} * image.height);
  // A negative stride writes the last row first.
  const int stride = -static_cast<int>(image.width * sizeof(Color32));
  if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), stride, nullptr))
    return refused(image.message);
  return picture;
}

std::vector<std::byte> encodePng(const Picture& picture) {
  PngImage image;
  image.width = static_cast<unsigned>(picture.size.x);
  image.height = static_cast<unsigned>(picture.size.y);
  image.format = PNG_FORMAT_RGBA;
  const int stride = -static_cast<int>(image.width * sizeof(Color32));

  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::vector<std::byte> bytes(size);
  if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.pixels.data(), stride, nullptr)) {
    throw Error(image.message);
  }
  bytes.resize(size);
  return bytes;
}

void writePng(const Picture& picture, const std::filesystem::path& path) {
  writeFile(path, encodePng(picture));
}

}  // namespace quav
