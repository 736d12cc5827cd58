#include "engine/graphics/render_target.h"

#include <epoxy/gl.h>

namespace quav {
namespace {

void wipe(Color color) {
  glDisable(GL_SCISSOR_TEST);
  glDepthMask(true);
  glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

}  // namespace

RenderTarget::RenderTarget(IVec2 size, Options options)
    : texture_(new Texture(size)), hasDepth_(options.depth), isWindow_(options.window) {
  if (size.x <= 0 || size.y <= 0) throw ArgumentError("a render target needs a size");
  texture_->setFilter(options.filter);
}

bool RenderTarget::bind() const {
  if (!GlObject::hasDisplay()) return false;
  if (frameBuffer_ || isWindow_) {
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_.name());
    return true;
  }
  texture_->bind();
  glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer_.make());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_->name_.name(), 0);
  if (hasDepth_) {
    glBindRenderbuffer(GL_RENDERBUFFER, depthBuffer_.make());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, size().x, size().y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depthBuffer_.name());
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
    throw Error("the graphics card cannot draw into a picture of this size");
  }
  wipe({0, 0, 0, 0});
  return true;
}

void RenderTarget::clear(Color color) {
  if (bind()) wipe(color);
}

Picture RenderTarget::read(IVec2 corner, IVec2 size) const {
  size = glm::max(size, IVec2(0));
  Picture picture{size, std::vector<Color32>(std::size_t(size.x) * std::size_t(size.y))};
  const IVec2 from = glm::clamp(corner, IVec2(0), this->size());
  const IVec2 part = glm::clamp(corner + size, IVec2(0), this->size()) - from;
  if (part.x <= 0 || part.y <= 0 || !bind()) return picture;
  const IVec2 skipped = from - corner;
  glPixelStorei(GL_PACK_ROW_LENGTH, size.x);
  glReadPixels(from.x, from.y, part.x, part.y, GL_RGBA, GL_UNSIGNED_BYTE, &picture.at(skipped.x, skipped.y));
  glPixelStorei(GL_PACK_ROW_LENGTH, 0);
  return picture;
}

}  // namespace quav
