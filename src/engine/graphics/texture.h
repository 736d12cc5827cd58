#pragma once

#include <memory>
#include <span>

#include "engine/assets/asset.h"
#include "engine/graphics/gl_object.h"
#include "engine/graphics/picture.h"

namespace quav {

// A picture that can be drawn. It reaches the graphics card when it is first drawn, so that textures can be
// made on any thread and without a display.
class Texture : public Asset {
 public:
  enum class Filter { point, linear };
  enum class Wrap { clamp, repeat };

  explicit Texture(Picture picture);
  // None, and a line in the log, when the bytes are no sound PNG picture.
  static std::shared_ptr<Texture> decode(std::span<const std::byte> png);
  // The same, but its pixels are unpacked only for whoever draws or reads them, and packed bytes are small.
  // For where hardly any frame is ever seen.
  static std::shared_ptr<Texture> packed(std::span<const std::byte> png);
  // Turns the picture into what the graphics card will get, which is let go when it is there. Worth it on
  // another thread than the one that draws.
  void prepare();
  static const std::shared_ptr<Texture>& white();  // one pixel

  IVec2 size() const { return size_; }
  Vec2 pixel() const { return pixel_; }  // the size of one, as a part of the whole
  int id() const { return id_; }         // no two textures share one

  // Empty for a render target. A prepared one is multiplied by its opacity, and gone once it was drawn.
  const Picture& picture() const;
  void setPicture(Picture picture);  // of any size
  // Writes into a part, from its lower left corner on; only that goes to the graphics card. Throws when it
  // does not fit.
  void setPixels(IVec2 corner, const Picture& part);

  Filter filter() const { return filter_; }
  Wrap wrap() const { return wrap_; }
  bool hasMipMaps() const { return mipMaps_; }
  float mipBias() const { return mipBias_; }  // below 0 is sharper
  void setFilter(Filter filter) { filter_ = filter, changed_ = true; }
  void setWrap(Wrap wrap) { wrap_ = wrap, changed_ = true; }
  // Smaller copies, for when it shrinks. To be said before it is prepared.
  void setMipMaps(bool mipMaps) { mipMaps_ = mipMaps, changed_ = true; }
  void setMipBias(float bias) { mipBias_ = bias; }

 protected:
  void releaseContent() override;

 private:
  friend class RenderTarget;
  friend class ShaderProgram;
  explicit Texture(IVec2 size);  // without pixels of its own, to be drawn into
  void bind() const;             // and bring it to the graphics card when it has changed
  void upload() const;
  void uploadPart() const;
  bool usesMipMaps() const { return mipMaps_ && filter_ == Filter::linear; }
  void replace(Picture picture);
  void setSize(IVec2 size);

  mutable Picture picture_;
  std::vector<std::byte> png_;  // of a packed one, for as long as it has that picture

  IVec2 size_{0};
  Vec2 pixel_{0};
  int id_;
  Filter filter_ = Filter::linear;
  Wrap wrap_ = Wrap::clamp;
  bool mipMaps_ = true;
  float mipBias_ = 0;

  mutable Picture prepared_;  // as the graphics card will get it
  mutable GlObject name_{GlObject::Kind::texture};
  mutable bool hasSmaller_ = false;  // on the graphics card
  mutable bool changed_ = true;
  mutable IVec2 changedFrom_{0}, changedTo_{0};  // pixels that alone have changed
};

constexpr auto enumNames(Texture::Filter) { return std::array{"point", "linear"}; }
constexpr auto enumNames(Texture::Wrap) { return std::array{"clamp", "repeat"}; }

}  // namespace quav
