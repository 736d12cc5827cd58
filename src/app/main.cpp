#include <malloc.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

#include "app/game_types.h"
#include "app/options.h"
#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/input/input_manager.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

// The content stands beside the program, wherever that is started from.
std::filesystem::path programFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

std::filesystem::path dataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data)
    return std::filesystem::path(data) / "quav";
  if (const char* home = std::getenv("HOME"); home && *home) {
    return std::filesystem::path(home) / ".local/share/quav";
  }
  return {};
}

EngineOptions engineOptions(const Options& options) {
  EngineOptions engine;
  engine.content = programFolder() / "content";
  if (options.offscreen) {
    engine.display = EngineOptions::Display::offscreen;
    engine.sound = EngineOptions::Sound::mixed;
  } else {
    engine.display = EngineOptions::Display::window;
    engine.sound = EngineOptions::Sound::device;
    engine.data = dataFolder();
  }
  return engine;
}

// Off screen every frame is equally long, so that a run can be repeated. In the window they follow the clock.
void run(Engine& engine, const Options& options) {
  using Clock = std::chrono::steady_clock;
  auto last = Clock::now();
  for (int count = 0; !engine.isQuitting() && (options.frames == 0 || count < options.frames); ++count) {
    const int aim = engine.graphics().frameRate();
    const std::chrono::duration<double> frame(1 / options.framesPerSecond.value_or(aim > 0 ? aim : 60));
    if (options.offscreen) {
      engine.frame(frame.count());
      continue;
    }
    std::this_thread::sleep_until(last + std::chrono::duration_cast<Clock::duration>(frame));
    const auto now = Clock::now();
    // A frame that was held up, by a closed lid for one, does not make the game leap.
    engine.frame(std::min(std::chrono::duration<double>(now - last).count(), 0.25));
    last = now;
  }
}

int play(const Options& options) {
  Engine engine(engineOptions(options));
  registerGameTypes(engine.assets());
  Output::LoadTagSettings();
  InputManager::Initialize();
  const auto scene = engine.assets().find<Template>(options.scene + "/scene");
  if (!scene) throw ArgumentError("there is no scene " + options.scene);
  if (options.input) engine.input().play(InputScript::read(*options.input));
  if (options.sound) engine.audio().recordTo(*options.sound);
  scene->copy(engine.scene());

  run(engine, options);
  engine.scene().tellQuitting();
  if (options.shot) writePng(engine.graphics().screenshot(), *options.shot);
  return EXIT_SUCCESS;
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  using namespace quav;
  // A save is a text of megabytes that comes and goes. Memory that stays is much faster than new memory.
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  try {
    const Options options = Options::parse(count, words);
    if (options.help) return std::fputs(Options::usage(), stdout), EXIT_SUCCESS;
    return play(options);
  } catch (const ArgumentError& error) {
    std::fprintf(stderr, "quav: %s\n\n%s", error.what(), Options::usage());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "quav: %s\n", error.what());
  }
  return EXIT_FAILURE;
}
