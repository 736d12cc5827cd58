#include "tools/content_builder/svg.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <memory>
#include <string_view>

#include "base/error.h"

namespace quav {
namespace {

constexpr double largestSide = 8192;

using Handle = std::unique_ptr<RsvgHandle, decltype([](RsvgHandle* handle) { g_object_unref(handle); })>;
using Surface =
    std::unique_ptr<cairo_surface_t, decltype([](cairo_surface_t* one) { cairo_surface_destroy(one); })>;
using Cairo = std::unique_ptr<cairo_t, decltype([](cairo_t* one) { cairo_destroy(one); })>;

[[noreturn]] void fail(GError* error) {
  const std::string text = error->message;
  g_error_free(error);
  throw FormatError(text);
}

// The size in the drawing's own units.
Vec2 sizeOf(RsvgHandle* handle) {
  gboolean hasWidth, hasHeight, hasViewBox;
  RsvgLength width, height;
  RsvgRectangle viewBox;
  rsvg_handle_get_intrinsic_dimensions(handle, &hasWidth, &width, &hasHeight, &height, &hasViewBox, &viewBox);
  if (hasViewBox) return {viewBox.width, viewBox.height};
  double pixelWidth, pixelHeight;
  if (rsvg_handle_get_intrinsic_size_in_pixels(handle, &pixelWidth, &pixelHeight))
    return {pixelWidth, pixelHeight};
  throw FormatError("the drawing has no size; give it a viewBox");
}

}  // namespace

std::vector<std::string> groupsOf(std::span<const std::byte> svg) {
  constexpr std::string_view start = "<g id=\"";
  const std::string_view text(reinterpret_cast<const char*>(svg.data()), svg.size());
  std::vector<std::string> groups;
  for (std::size_t at = text.find(start); at != text.npos; at = text.find(start, at)) {
    at += start.size();
    groups.emplace_back(text.substr(at, text.find('"', at) - at));
  }
  return groups;
}

Picture drawSvg(std::span<const std::byte> svg, float scale, const std::string& group) {
  const std::string_view text(reinterpret_cast<const char*>(svg.data()), svg.size());
  // The fonts of the machine would decide how it looks.
  if (text.find("<text") != text.npos) throw FormatError("texts must be turned into paths");

  GError* error = nullptr;
  const Handle handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
  if (!handle) fail(error);
  const Vec2 size = sizeOf(handle.get()) * scale;
  if (!(size.x > 0 && size.y > 0 && size.x <= largestSide && size.y <= largestSide)) {
    throw FormatError("the drawing is empty or too large");
  }

  Picture picture{IVec2(std::lround(std::ceil(size.x)), std::lround(std::ceil(size.y))), {}};
  const Surface surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.size.x, picture.size.y));
  const Cairo cairo(cairo_create(surface.get()));
  const RsvgRectangle area{0, 0, size.x, size.y};
  const std::string id = "#" + group;
  if (!rsvg_handle_render_layer(handle.get(), cairo.get(), group.empty() ? nullptr : id.c_str(), &area,
                                &error)) {
    fail(error);
  }
  cairo_surface_flush(surface.get());

  picture.pixels.resize(std::size_t(picture.size.x) * picture.size.y);
  const unsigned char* rows = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  for (int y = 0; y < picture.size.y; ++y) {
    const auto* row =
        reinterpret_cast<const std::uint32_t*>(rows + std::ptrdiff_t(picture.size.y - 1 - y) * stride);
    for (int x = 0; x < picture.size.x; ++x) {
      const std::uint32_t alpha = row[x] >> 24;
      if (alpha == 0) continue;
      // The surface holds colours multiplied by their opacity.
      const auto channel = [&](int shift) {
        return static_cast<std::uint8_t>(((row[x] >> shift & 255) * 255 + alpha / 2) / alpha);
      };
      picture.at(x, y) = {channel(16), channel(8), channel(0), static_cast<std::uint8_t>(alpha)};
    }
  }
  return picture;
}

}  // namespace quav
