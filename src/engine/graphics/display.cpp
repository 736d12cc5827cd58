#include "engine/graphics/display.h"

#include <SDL.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <fmt/format.h>

#include <cstdlib>
#include <utility>

#include "base/error.h"
#include "engine/graphics/gl_object.h"

namespace quav {
namespace {

bool findScreen() {
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  // Without a display the library makes do with one that nobody sees. Whoever wants that says so.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  if (std::getenv("SDL_VIDEODRIVER") || (driver != "offscreen" && driver != "dummy")) return true;
  SDL_SetError("there is no display");
  return false;
}

SDL_Window* createWindow(const EngineOptions& options, int depth) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, depth);
  // On a small screen its edges, and the title with its buttons, would be out of reach.
  constexpr int titleBar = 40;
  IVec2 size = options.size;
  if (SDL_Rect room; SDL_GetDisplayUsableBounds(0, &room) == 0)
    size = glm::min(size, IVec2(room.w, room.h - titleBar));
  return SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                          size.y, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
}

}  // namespace

Display::Display(const EngineOptions& options) {
  try {
    options.display == EngineOptions::Display::window ? openWindow(options) : openMemory();
    GlObject::displayOpened();
  } catch (...) {
    close();
    throw;
  }
}

Display::~Display() {
  GlObject::displayClosed();
  close();
}

void Display::openWindow(const EngineOptions& options) {
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  std::string reason;
  for (const char* isWithoutGlx : {"0", "1"}) {  // which some X servers don't know
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, isWithoutGlx);
    const bool hasScreen = findScreen();
    for (const int depth : {24, 16}) {  // as a RenderTarget has, or else what every driver has
      if (hasScreen) window_ = createWindow(options, depth);
      if (window_) windowContext_ = SDL_GL_CreateContext(window_);
      if (windowContext_) {
        SDL_GL_SetSwapInterval(1);
        // Some windows take colours for amounts of light and brighten them, unless they are told not to.
        if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
        return;
      }
      if (reason.empty())
        reason = (window_ ? "the graphics driver lacks OpenGL ES 3.0: " : "") + std::string(SDL_GetError());
      if (window_) SDL_DestroyWindow(std::exchange(window_, nullptr));
    }
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  throw NoWindowError("no window: " + reason);
}

void Display::openMemory() {
  const auto require = [](bool succeeded, const char* what) {
    if (!succeeded)
      throw Error(fmt::format("no drawing off screen: {} (EGL error {:#x})", what, eglGetError()));
  };
  display_ = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  require(display_ && eglInitialize(display_, nullptr, nullptr), "no display");
  require(eglBindAPI(EGL_OPENGL_ES_API), "no OpenGL ES");
  const int wanted[] = {EGL_SURFACE_TYPE, 0, EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_NONE};
  EGLConfig config = nullptr;
  int count = 0;
  require(eglChooseConfig(display_, wanted, &config, 1, &count) && count > 0, "no configuration");
  const int version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
  context_ = eglCreateContext(display_, config, EGL_NO_CONTEXT, version);
  require(context_, "no context");
  require(eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, context_), "no current context");
}

void Display::close() {
  if (windowContext_) SDL_GL_DeleteContext(windowContext_);
  if (window_) {
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
  if (display_) {
    eglMakeCurrent(display_, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context_) eglDestroyContext(display_, context_);
    // The display itself stays for the next one: Mesa's drivers lose memory when they are unloaded.
  }
}

void Display::present() { SDL_GL_SwapWindow(window_); }

}  // namespace quav
