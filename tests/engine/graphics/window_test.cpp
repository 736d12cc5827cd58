#include <SDL.h>

#include "engine/hidden_window.h"

namespace quav {
namespace {

TEST(WindowTest, TheComputerMaySleepMeanwhile) {
  const Engine engine = hiddenWindow({64, 64});
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}

}  // namespace
}  // namespace quav
