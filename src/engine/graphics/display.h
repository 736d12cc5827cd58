#pragma once

#include "base/error.h"
#include "engine/engine.h"

struct SDL_Window;

namespace quav {

// Thrown where there is nothing to open a window on.
struct NoWindowError : Error {
  using Error::Error;
};

// Where OpenGL ES 3.0 comes from: a window, or nothing but memory, which needs no display server.
class Display {
 public:
  explicit Display(const EngineOptions& options);
  Display(const Display&) = delete;
  ~Display();

  SDL_Window* window() const { return window_; }  // none off screen
  void present();                                 // shows in the window what was drawn into it

 private:
  void openWindow(const EngineOptions& options);
  void openMemory();
  void close();

  SDL_Window* window_ = nullptr;
  void* windowContext_ = nullptr;
  void* display_ = nullptr;  // EGL's, off screen
  void* context_ = nullptr;
};

}  // namespace quav
