#include <SDL.h>
#include <pwd.h>
#include <unistd.h>

#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <thread>

#include "app/desktop_entry.h"
#include "app/game_types.h"
#include "app/memory.h"
#include "app/options.h"
#include "base/culture.h"
#include "base/log.h"
#include "client/game_server_state.h"
#include "client/server/server_addresses.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/assets/assets.h"
#include "engine/assets/files.h"
#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/graphics/display.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/platform/data_folder.h"
#include "engine/platform/device.h"
#include "engine/platform/links.h"
#include "engine/platform/metrics.h"
#include "engine/platform/notifications.h"
#include "engine/platform/platform.h"
#include "engine/platform/store.h"
#include "engine/play/play.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/input/input_manager.h"
#include "foundation/log/output.h"
#include "localization/localization_manager.h"
#ifdef QUAV_DEVELOPER_TOOLS
#include "tools/developer/developer_view.h"
#endif

namespace quav {
namespace {

// The content stands beside the program, wherever that is started from.
std::filesystem::path programFolder() {
  return std::filesystem::read_symlink("/proc/self/exe").parent_path();
}

// Where this user's programs keep their data.
std::filesystem::path dataHome() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return data;
  const char* home = std::getenv("HOME");
  const passwd* user = home && *home ? nullptr : getpwuid(getuid());
  if (user) home = user->pw_dir;
  return home && *home ? std::filesystem::path(home) / ".local/share" : std::filesystem::path();
}
std::filesystem::path dataFolder() { return dataHome().empty() ? dataHome() : dataHome() / "quav"; }

// Off screen every frame is equally long and the calendar goes with the frames, so that a run can be
// repeated. It begins at noon of the first of July 2025, or where the last run with the same data ended.
std::filesystem::path calendarFile(const Options& options) {
  return options.data && options.offscreen ? *options.data / "calendar" : std::filesystem::path();
}
std::int64_t beginning(const Options& options) {
  std::int64_t millis = 0;
  return std::ifstream(calendarFile(options)) >> millis ? millis : 1'751'371'200'000;
}

std::string sceneOf(const Options& options) { return options.scene.value_or("MainGame") + "/scene"; }

EngineOptions engineOptions(const Options& options) {
  EngineOptions engine;
  engine.content = programFolder() / "content";
  engine.prepare = [scene = sceneOf(options)](Assets& assets) {
    registerGameTypes(assets);
    assets.prepare({scene});
  };
  if (options.offscreen) {
    engine.display = EngineOptions::Display::offscreen;
    engine.sound = EngineOptions::Sound::mixed;
    engine.simulatedSince = beginning(options);
    engine.data = options.data.value_or("");
  } else {
    engine.display = EngineOptions::Display::window;
    engine.sound = EngineOptions::Sound::device;
    engine.data = options.data.value_or(dataFolder());
    if (engine.data.empty()) Log::warning("This user has no home, so the game keeps nothing");
  }
  return engine;
}

std::string read(const std::filesystem::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw NotFoundError("cannot read " + file.string());
  return {std::istreambuf_iterator<char>(stream), {}};
}

// A minimised game stands still, as on a phone, until something happens to its window.
void rest(Engine& engine) {
  const bool wasPaused = engine.audio().isPaused();
  engine.audio().setPaused(true);
  engine.platform().notifications().playerLeaves();
  while (engine.graphics().isMinimised() && !engine.isQuitting()) {
    constexpr int millis = 250;
    SDL_WaitEventTimeout(nullptr, millis) ? engine.frame(0) : engine.platform().answerTheDoor();
  }
  engine.platform().notifications().playerReturns();
  engine.audio().setPaused(wasPaused);
}

// F1 opens the developer view, and closes it.
void watchDeveloperKey([[maybe_unused]] Engine& engine) {
#ifdef QUAV_DEVELOPER_TOOLS
  if (engine.input().wentDown(Key::f1)) DeveloperView::toggle(engine);
#endif
}

// In the window frames follow the clock, and the game goes on after a play.
void run(Engine& engine, const Options& options, const Play* play) {
  using Clock = std::chrono::steady_clock;
  auto last = Clock::now(), due = last;
  const auto isOver = [&](int count) {
    if (engine.isQuitting() || (play && !play->failure().empty())) return true;
    return options.frames > 0 ? count == options.frames : options.offscreen && play->isOver();
  };
  // Without a graphics card each frame keeps the processors busy.
  const int aim = options.offscreen || engine.graphics().hasCard() ? 60 : 30;
  for (int count = 0; !isOver(count); ++count) {
    constexpr int hurried = 1000;
    const std::chrono::duration<double> frame(
        1 / options.framesPerSecond.value_or(engine.graphics().isHurried() ? hurried : aim));
    if (options.offscreen) {
      engine.frame(frame.count());
      watchDeveloperKey(engine);
      continue;
    }
    if (engine.graphics().isMinimised()) {
      rest(engine);
      last = Clock::now();
    }
    // Whoever sleeps wakes a little late. Counted from there, frames would soon miss the screen's own pace.
    due = std::max(due + std::chrono::duration_cast<Clock::duration>(frame), Clock::now());
    std::this_thread::sleep_until(due);
    const auto now = Clock::now();
    // A frame that was held up, by a closed lid for one, does not make the game leap.
    engine.frame(std::min(std::chrono::duration<double>(now - last).count(), 0.25));
    watchDeveloperKey(engine);
    last = now;
  }
}

void chooseServer(const std::optional<std::string>& address) {
  CheckServerOverrideSettings();
  if (address) overrideServerAddress(address->ends_with('/') ? *address : *address + '/');
  GameServerState::disableServer = !isServerNamed();
}

int play(const Options& options) {
  if (options.isRegistered) {
    const DesktopEntry entry(dataHome());
    *options.isRegistered ? entry.write(programFolder()) : entry.remove();
    return EXIT_SUCCESS;
  }
  if (options.isPlain && DataFolder::tell(dataFolder(), options.link.value_or(""))) return EXIT_SUCCESS;
  Engine engine(engineOptions(options));
  if (const auto& damaged = engine.assets().damagedBundles(); !damaged.empty())
    throw Error("the content is damaged, please install it again: " + damaged.front());
  Output::LoadTagSettings();
  VykAuth::install();
  engine.platform().store().takesPatience = true;  // nobody takes money on a desktop
  engine.platform().notifications().playerReturns();
  if (options.link) engine.platform().links().arrive(*options.link);
  if (options.metrics) engine.platform().metrics().writeTo(*options.metrics);
  InputManager::Initialize();
  chooseServer(options.server);
  if (options.language || options.offscreen) {
    engine.platform().device().locale = options.language.value_or("en");
  } else {
    speakChosenLanguage();
  }
  Culture::setCurrent(playersCulture());
  if (options.screen) resizeScreen(engine, *options.screen);
  std::optional<Play> play;
  if (options.input) play.emplace(engine, read(*options.input), options.input->string());
  engine.graphics().expectPictures(options.shot || (play && play->takesPictures()));
  if (options.shot) appendToFile(*options.shot, {});  // before playing for nothing
  if (options.sound) engine.audio().recordTo(*options.sound);
  if (options.scene || !play || !play->beginsWithScene()) {
    const auto scene = engine.assets().find<Template>(sceneOf(options));
    if (!scene) throw ArgumentError("there is no scene " + options.scene.value_or("MainGame"));
    engine.scene().open(*scene);
  }
  if (play) play->start();

  run(engine, options, play ? &*play : nullptr);
  if (options.shot) writePng(engine.graphics().screenshot(), *options.shot);
  engine.scene().tellQuitting();
  GameServerState::finishSaving();
  engine.platform().notifications().playerLeaves();
  if (const auto file = calendarFile(options); !file.empty())
    std::ofstream(file) << engine.clock().calendarMillis();
  if (play && !play->failure().empty()) throw Error(play->failure());
  return EXIT_SUCCESS;
}

}  // namespace
}  // namespace quav

int main(int count, char** words) {
  using namespace quav;
  keepMemory();
  std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow any more is told like a full disk
  try {
    const Options options = Options::parse(count, words);
    if (options.help) return std::fputs(Options::usage(), stdout), EXIT_SUCCESS;
    Log::setVerbose(options.verbose);
    return play(options);
  } catch (const ArgumentError& error) {
    std::fprintf(stderr, "quav: %s\n\n%s", error.what(), Options::usage());
  } catch (const NoWindowError& error) {
    std::fprintf(stderr, "quav: %s; --offscreen plays without one\n", error.what());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "quav: %s\n", error.what());
  }
  return EXIT_FAILURE;
}
