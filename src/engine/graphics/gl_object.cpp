#include "engine/graphics/gl_object.h"

#include <epoxy/gl.h>

namespace quav {

unsigned GlObject::currentDisplay = 0;
static unsigned displayCount = 0;

void GlObject::displayOpened() { currentDisplay = ++displayCount; }
void GlObject::displayClosed() { currentDisplay = 0; }

unsigned GlObject::make() {
  reset();
  if (!hasDisplay()) return 0;
  display_ = currentDisplay;
  switch (kind_) {
    case Kind::texture:
      glGenTextures(1, &name_);
      break;
    case Kind::frameBuffer:
      glGenFramebuffers(1, &name_);
      break;
    case Kind::renderBuffer:
      glGenRenderbuffers(1, &name_);
      break;
    case Kind::buffer:
      glGenBuffers(1, &name_);
      break;
    case Kind::vertexArray:
      glGenVertexArrays(1, &name_);
      break;
    case Kind::program:
      name_ = glCreateProgram();
      break;
  }
  return name_;
}

void GlObject::reset() {
  if (const unsigned old = name_ && hasDisplay() ? name() : 0) {
    switch (kind_) {
      case Kind::texture:
        glDeleteTextures(1, &old);
        break;
      case Kind::frameBuffer:
        glDeleteFramebuffers(1, &old);
        break;
      case Kind::renderBuffer:
        glDeleteRenderbuffers(1, &old);
        break;
      case Kind::buffer:
        glDeleteBuffers(1, &old);
        break;
      case Kind::vertexArray:
        glDeleteVertexArrays(1, &old);
        break;
      case Kind::program:
        glDeleteProgram(old);
        break;
    }
  }
  name_ = 0;
}

}  // namespace quav
