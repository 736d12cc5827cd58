#pragma once

#include <cstddef>
#include <filesystem>
#include <map>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "base/type.h"
#include "engine/assets/bundle_writer.h"
#include "engine/graphics/picture.h"
#include "engine/math.h"

namespace quav {

// All lengths are units of the drawing, from its lower left corner.
struct SpriteSettings {
  Rect rect{};       // the part of the picture; all of it when unset
  Vec2 pivot{0.5f};  // as parts of the sprite's size: (0.5, 0) is the middle of its lower edge
  Vec4 border{0};    // left, bottom, right, top
  static void describe(TypeBuilder<SpriteSettings>& type);
};

// What the file sprites.json says about a picture.
struct PictureSettings : SpriteSettings {
  float scale = 1;  // pixels for each unit of the drawing
  float unit = 1;   // units of the drawing for each unit of the scene
  bool atlas = true;
  bool layers = false;  // each group of the drawing is a sprite of its own, in its place in the whole picture
  Value texture;        // filter, wrap and the like
  Value secondaryTextures;  // as the class Sprite has them
  Value sprites;            // the settings of each by name, when the picture has several
  std::vector<std::pair<std::string, SpriteSettings>> parts;  // the same, read
  static void describe(TypeBuilder<PictureSettings>& type);
};

// The pictures of one folder of content, on their way into its bundle.
class Pictures {
 public:
  explicit Pictures(std::string folder) : folder_(std::move(folder)) {}

  // The folder's sprites.json, before its pictures. It may only speak of assets that exist.
  void readSettings(const std::filesystem::path& file, std::span<const std::byte> bytes,
                    const std::set<std::string>& assets);
  void add(const std::filesystem::path& file, std::string path, std::span<const std::byte> bytes);

  // One that was put together from other sources. It has a texture of its own, since it is seen where the
  // others are not.
  void addFigure(std::string path, std::span<const std::byte> svg);

  void write(BundleWriter& bundle) const;

 private:
  struct Source {
    std::string path;
    Picture picture;
    PictureSettings settings;
    IVec2 size, offset{0};  // in pixels: of the full picture, and where what is left of it lies there
  };
  void add(std::string path, const PictureSettings& settings, Picture picture);
  bool standsAlone(const Source& source) const;
  static std::vector<BundleWriter::Sprite> spritesOf(const Source& source, IVec2 corner, bool packed);
  static BundleWriter::Sprite sprite(std::string path, const Source& source, const SpriteSettings& settings,
                                     IVec2 corner, bool packed);

  std::string folder_;
  PictureSettings defaults_;
  std::map<std::string, PictureSettings> settings_;  // by the picture's path
  std::set<std::string> unpacked_;                   // pictures that others name as their secondary textures
  std::vector<Source> sources_;
};

}  // namespace quav
