#pragma once

#include <memory>

#include "engine/graphics/texture.h"

namespace quav {

// A picture that a camera draws into. Without a display it stays clear.
class RenderTarget {
 public:
  struct Options {
    Texture::Filter filter = Texture::Filter::linear;
    bool depth = true;    // without it, whatever is drawn later covers what was drawn before
    bool window = false;  // it is the window itself, and keeps no picture
  };
  explicit RenderTarget(IVec2 size) : RenderTarget(size, Options()) {}
  RenderTarget(IVec2 size, Options options);
  RenderTarget(const RenderTarget&) = delete;

  IVec2 size() const { return texture_->size(); }
  // What was drawn, for use in materials and sprites.
  const std::shared_ptr<Texture>& texture() const { return texture_; }

  void clear(Color color);
  // A block of pixels, the lowest row first. What lies outside reads as clear.
  Picture read(IVec2 corner, IVec2 size) const;
  Picture read() const { return read({0, 0}, size()); }

 private:
  friend class Graphics;
  bool bind() const;  // what is drawn next goes there; false without a display

  std::shared_ptr<Texture> texture_;
  bool hasDepth_, isWindow_;
  mutable GlObject frameBuffer_{GlObject::Kind::frameBuffer}, depthBuffer_{GlObject::Kind::renderBuffer};
};

}  // namespace quav
