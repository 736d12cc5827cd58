#include "engine/graphics/texture.h"

#include <epoxy/gl.h>

#include <atomic>

namespace quav {
namespace {

// Graphics cards mix neighbouring pixels. Multiplied by its opacity, a clear pixel adds nothing to the
// mixture, whatever colour hides in it; otherwise sprites get dark edges.
std::vector<Color32> multiplied(std::vector<Color32> pixels) {
  for (Color32& pixel : pixels) {
    const auto times = [&](std::uint8_t channel) {
      return static_cast<std::uint8_t>((channel * pixel.a + 127) / 255);
    };
    pixel = {times(pixel.r), times(pixel.g), times(pixel.b), pixel.a};
  }
  return pixels;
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
  picture_ = std::move(picture);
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

void Texture::releaseContent() {
  picture_ = {};
  setSize({0, 0});
  changed_ = true;
}

bool Texture::usesMipMaps() const {
  return mipMaps_ && filter_ == Filter::linear && !picture_.pixels.empty();
}

void Texture::uploadPart() const {
  const IVec2 from = std::exchange(changedFrom_, IVec2(0)), size = std::exchange(changedTo_, IVec2(0)) - from;
  if (size.x <= 0 || size.y <= 0) return;
  std::vector<Color32> pixels;
  for (int y = from.y; y < from.y + size.y; ++y) {
    const auto row = picture_.pixels.begin() + std::ptrdiff_t{y} * picture_.size.x + from.x;
    pixels.insert(pixels.end(), row, row + size.x);
  }
  glTexSubImage2D(GL_TEXTURE_2D, 0, from.x, from.y, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE,
                  multiplied(std::move(pixels)).data());
  if (usesMipMaps()) glGenerateMipmap(GL_TEXTURE_2D);
}

void Texture::bind() const {
  const bool isNew = !name_;
  glBindTexture(GL_TEXTURE_2D, isNew ? name_.make() : name_.name());
  if (!isNew && !changed_) return uploadPart();
  changed_ = false;
  changedFrom_ = changedTo_ = IVec2(0);

  if (!picture_.pixels.empty()) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size_.x, size_.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 multiplied(picture_.pixels).data());
  } else if (isNew) {
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, std::max(size_.x, 1), std::max(size_.y, 1));
  }
  const bool shrinks = usesMipMaps();
  if (shrinks) glGenerateMipmap(GL_TEXTURE_2D);
  const int filter = filter_ == Filter::linear ? GL_LINEAR : GL_NEAREST;
  const int wrap = wrap_ == Wrap::clamp ? GL_CLAMP_TO_EDGE : GL_REPEAT;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrinks ? GL_LINEAR_MIPMAP_LINEAR : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
}

}  // namespace quav
