#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/hidden_window.h"

namespace quav {
namespace {

TEST(WindowTest, AWindowLeavesSleepAndColorsAsTheyAre) {
  const Engine engine = hiddenWindow({64, 64});
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
  EXPECT_FALSE(glIsEnabled(GL_FRAMEBUFFER_SRGB_EXT)) << "colours are not brightened";
}

}  // namespace
}  // namespace quav
