#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/graphics/texture.h"

namespace quav {

struct NamedTexture {
  std::string name;  // "_Alpha"
  std::shared_ptr<Texture> texture;
  static void describe(TypeBuilder<NamedTexture>& type);
  friend bool operator==(const NamedTexture&, const NamedTexture&) = default;
};

// A rectangle cut out of a texture. All measures are pixels, from the lower left corner.
class Sprite : public Asset {
 public:
  Sprite() = default;
  // The whole texture.
  explicit Sprite(std::shared_ptr<Texture> texture);
  Sprite(std::shared_ptr<Texture> texture, Rect area);
  static void describe(TypeBuilder<Sprite>& type);

  std::shared_ptr<Texture> texture;
  Rect rect;            // the full picture, before its clear edges were cut off
  Rect textureRect;     // what is left of it, as it stands in the texture
  Vec2 offset{0};       // where that lies inside the full picture
  Vec2 pivot{0};        // the point of the full picture that stands at the object's origin
  bool packed = false;  // in an atlas
  Vec4 border{0};  // left, bottom, right, top: the frame that keeps its size when the middle is stretched
  float pixelsPerUnit = 100;                    // in the world
  float density = 1;                            // pixels for a unit of the user interface
  std::vector<NamedTexture> secondaryTextures;  // given to the shader under their names

  // So that fewer pixels need be drawn. `textureRect` lies in a grid of so many columns and rows, and only
  // these cells of it, counted row by row from the lower left, hold more than clear pixels; all, when empty.
  IVec2 grid{1};
  std::vector<int> cells;
  Rect opaque;  // the part of `textureRect`, from its corner, through which nothing behind it is seen

  Vec2 size() const { return {rect.width, rect.height}; }
  // The corners of `textureRect` as texture coordinates from 0 to 1.
  Rect uv() const {
    const Vec2 pixel = texture ? texture->pixel() : Vec2(0);
    return {textureRect.x * pixel.x, textureRect.y * pixel.y, textureRect.width * pixel.x,
            textureRect.height * pixel.y};
  }

 protected:
  void releaseContent() override;
};

}  // namespace quav
