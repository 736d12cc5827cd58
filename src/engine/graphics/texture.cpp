#include "engine/graphics/texture.h"

#include <epoxy/gl.h>

#include <atomic>
#include <bit>

namespace quav {
namespace {

// Graphics cards mix neighbouring pixels. Multiplied by its opacity, a clear pixel adds nothing to the
// mixture, whatever colour hides in it; otherwise sprites get dark edges.
std::vector<Color32> multiplied(std::vector<Color32> pixels) {
  // Two channels at a time, in halves of a number; the shift divides by 255.
  constexpr std::uint32_t halves = 0x00ff00ff, rounding = 0x007f007f, one = 0x00010001;
  for (Color32& pixel : pixels) {
    auto bits = std::bit_cast<std::uint32_t>(pixel);
    const std::uint32_t opacity = pixel.a;
    const auto times = [&](std::uint32_t channels) {
      const std::uint32_t product = channels * opacity + rounding;
      return (product + one + (product >> 8 & halves)) >> 8 & halves;
    };
    bits = times(bits & halves) | times(bits >> 8 & 0xff) << 8 | (bits & 0xff000000);
    pixel = std::bit_cast<Color32>(bits);
  }
  return pixels;
}

// Which neighbours become one when a side is halved, and how much each gives, of 256 in all. An odd side
// takes three at a time, so that the whole stays in its place.
struct Share {
  int first, last;
  std::array<std::uint32_t, 3> parts;
};
Share shareOf(int i, int side) {
  const int half = side / 2;
  if (side == 1) return {0, 0, {256}};
  if (side % 2 == 0) return {2 * i, 2 * i + 1, {128, 128}};
  const auto first = static_cast<std::uint32_t>(256 * (half - i) / side),
             middle = static_cast<std::uint32_t>(256 * half / side);
  return {2 * i, 2 * i + 2, {first, middle, 256 - first - middle}};
}

// Both sides are even, as most are: each pixel is the middle of four.
Picture halvedEvenly(const Picture& picture) {
  Picture half{picture.size / 2, std::vector<Color32>(picture.pixels.size() / 4)};
  const Color32* row = picture.pixels.data();
  const std::ptrdiff_t width = picture.size.x;
  for (Color32 *to = half.pixels.data(), *end = to + half.pixels.size(); to != end; row += 2 * width) {
    for (std::ptrdiff_t x = 0; x < width; x += 2) {
      // Two channels at a time, in halves of a number.
      constexpr std::uint32_t halves = 0x00ff00ff;
      std::uint32_t low = 0x00020002, high = low;
      for (const std::ptrdiff_t from : {x, x + 1, x + width, x + width + 1}) {
        const auto bits = std::bit_cast<std::uint32_t>(row[from]);
        low += bits & halves, high += bits >> 8 & halves;
      }
      *to++ = std::bit_cast<Color32>((low >> 2 & halves) | (high >> 2 & halves) << 8);
    }
  }
  return half;
}

Picture halved(const Picture& picture) {
  if (picture.size.x % 2 == 0 && picture.size.y % 2 == 0) return halvedEvenly(picture);
  Picture half{glm::max(picture.size / 2, IVec2(1)), {}};
  half.pixels.reserve(std::size_t(half.size.x) * half.size.y);
  std::vector<Share> columns;
  for (int x = 0; x < half.size.x; ++x) columns.push_back(shareOf(x, picture.size.x));
  const std::size_t width = 4 * std::size_t(picture.size.x);
  std::vector<std::uint32_t> mixed(width);  // rows into one, then columns
  for (int y = 0; y < half.size.y; ++y) {
    const Share rows = shareOf(y, picture.size.y);
    std::ranges::fill(mixed, 0);
    for (int row = rows.first; row <= rows.last; ++row) {
      const auto* channels = reinterpret_cast<const std::uint8_t*>(&picture.pixels[row * width / 4]);
      const std::uint32_t part = rows.parts[row - rows.first];
      for (std::size_t i = 0; i < width; ++i) mixed[i] += part * channels[i];
    }
    for (const Share& share : columns) {
      std::array<std::uint32_t, 4> sum;
      sum.fill(1 << 15);
      for (int column = share.first; column <= share.last; ++column) {
        const std::uint32_t part = share.parts[column - share.first];
        for (int i = 0; i < 4; ++i) sum[i] += part * mixed[4 * column + i];
      }
      const auto byte = [&](int i) { return static_cast<std::uint8_t>(sum[i] >> 16); };
      half.pixels.push_back({byte(0), byte(1), byte(2), byte(3)});
    }
  }
  return half;
}

void requireComplete(const Picture& picture) {
  const IVec2 size = picture.size;
  if (size.x < 0 || size.y < 0 || std::size_t(size.x) * std::size_t(size.y) != picture.pixels.size()) {
    throw ArgumentError("the picture has another size than its pixels");
  }
}

}  // namespace

Texture::Texture(IVec2 size) {
  setSize(size);
  static std::atomic<int> lastId = 0;
  id_ = ++lastId;
}

Texture::Texture(Picture picture) : Texture(picture.size) {
  requireComplete(picture);
  picture_ = std::move(picture);
}

std::shared_ptr<Texture> Texture::decode(std::span<const std::byte> png) {
  auto picture = decodePng(png);
  return picture ? std::make_shared<Texture>(std::move(*picture)) : nullptr;
}

std::shared_ptr<Texture> Texture::packed(std::span<const std::byte> png) {
  const auto size = sizeOfPng(png);
  if (!size) return nullptr;
  std::shared_ptr<Texture> texture(new Texture(*size));
  texture->png_.assign(png.begin(), png.end());
  return texture;
}

const Picture& Texture::picture() const {
  if (!prepared_.pixels.empty()) return prepared_;
  if (picture_.pixels.empty() && !png_.empty()) picture_ = decodePng(png_).value_or(Picture());
  return picture_;
}

const std::shared_ptr<Texture>& Texture::white() {
  static const auto white = std::make_shared<Texture>(Picture{{1, 1}, {{255, 255, 255, 255}}});
  return white;
}

void Texture::setSize(IVec2 size) {
  size_ = size;
  pixel_ = size.x > 0 && size.y > 0 ? 1.0f / Vec2(size) : Vec2(0);
}

void Texture::setPicture(Picture picture) {
  requireComplete(picture);
  replace(std::move(picture));
}

void Texture::replace(Picture picture) {
  picture_ = std::move(picture);
  prepared_ = {};
  png_.clear();
  setSize(picture_.size);
  changed_ = true;
}

void Texture::setPixels(IVec2 corner, const Picture& part) {
  requireComplete(part);
  if (corner.x < 0 || corner.y < 0 || part.size.x > picture_.size.x - corner.x ||
      part.size.y > picture_.size.y - corner.y) {
    throw RangeError("the part does not lie in the texture");
  }
  for (int y = 0; y < part.size.y; ++y) {
    const auto row = part.pixels.begin() + std::ptrdiff_t{y} * part.size.x;
    const auto to = picture_.pixels.begin() + std::ptrdiff_t{corner.y + y} * picture_.size.x + corner.x;
    std::copy_n(row, part.size.x, to);
  }
  const bool isFirst = changedFrom_ == changedTo_;
  changedFrom_ = isFirst ? corner : glm::min(changedFrom_, corner);
  changedTo_ = isFirst ? corner + part.size : glm::max(changedTo_, corner + part.size);
}

void Texture::releaseContent() { replace({}); }

void Texture::uploadPart() const {
  const IVec2 from = std::exchange(changedFrom_, IVec2(0)), size = std::exchange(changedTo_, IVec2(0)) - from;
  if (size.x <= 0 || size.y <= 0) return;
  std::vector<Color32> pixels;
  for (int y = from.y; y < from.y + size.y; ++y) {
    const auto row = picture_.pixels.begin() + std::ptrdiff_t{y} * picture_.size.x + from.x;
    pixels.insert(pixels.end(), row, row + size.x);
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, from.x, from.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                  multiplied(pixels).data());
  if (hasSmaller_) glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::prepare() {
  if (picture_.pixels.empty()) return;
  prepared_ = {picture_.size, multiplied(std::move(picture_.pixels))};
  picture_ = {};
}

void Texture::upload() const {
  Picture level = std::exchange(prepared_, {});
  if (level.pixels.empty()) level = {picture_.size, multiplied(picture_.pixels)};
  const auto longerSide = static_cast<unsigned>(std::max(size_.x, size_.y));
  const int levels = usesMipMaps() ? std::bit_width(longerSide) : 1;
  hasSmaller_ = levels > 1;
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, size_.x, size_.y);
  // Each is gone when the next one is there, for a large picture in all its sizes takes much memory.
  for (int i = 0;; level = halved(level)) {
    glTexSubImage2D(GL_TEXTURE_2D, i, 0, 0, level.size.x, level.size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                    level.pixels.data());
    if (++i == levels) break;
  }
}

void Texture::bind() const {
  const bool isNew = !name_, isUnpacked = !prepared_.pixels.empty() || !picture_.pixels.empty();
  const bool hasPicture = isUnpacked || (isNew && !png_.empty() && !picture().pixels.empty());
  // The card never changes the size of what it has stored, so that another picture gets another name.
  const bool isReplaced = changed_ && hasPicture;
  glBindTexture(GL_TEXTURE_2D, isNew || isReplaced ? name_.make() : name_.name());
  if (!isNew && !changed_) return uploadPart();
  changed_ = false;
  changedFrom_ = changedTo_ = IVec2(0);

  if (hasPicture) {
    upload();
    if (!isUnpacked) picture_ = {};
  } else if (isNew) {
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, std::max(size_.x, 1), std::max(size_.y, 1));
  }
  const bool shrinks = hasSmaller_ && usesMipMaps();
  const int filter = filter_ == Filter::linear ? GL_LINEAR : GL_NEAREST;
  // Mixing two sizes as well would cost a fifth of all drawing where there is no graphics card.
  const int wrap = wrap_ == Wrap::clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_NEAREST : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

}  // namespace quav
