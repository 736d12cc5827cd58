#pragma once

#include <SDL.h>

#include "engine/engine.h"

namespace quav {

// For what only windows do: one that nobody sees.
inline Engine hiddenWindow(IVec2 size) {
  SDL_setenv("SDL_VIDEODRIVER", "offscreen", 1);
  // Whoever has drawn without a window keeps the graphics driver, which loses memory when it is unloaded.
  Engine(EngineOptions{.display = EngineOptions::Display::offscreen, .size = size});
  return Engine(EngineOptions{.display = EngineOptions::Display::window, .size = size});
}

}  // namespace quav
