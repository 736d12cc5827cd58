// How long a player waits: the first start, from the program to the first island that answers a finger, and
// opening an island later. Frames come as in the window, but have no pixels: that is the graphics card's
// work.
#include <fmt/format.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "app/game_types.h"
#include "app/memory.h"
#include "client/game_server_state.h"
#include "client/sign_in/vyk_auth.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/platform/metrics.h"
#include "engine/platform/platform.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "foundation/input/input_manager.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "ui/core/input_lock.h"

using namespace quav;
using Time = std::chrono::steady_clock;

namespace {

// Of this thread alone: what others do on the machine does not count.
double busy() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

double since(Time::time_point start) { return std::chrono::duration<double>(Time::now() - start).count(); }

// Real time goes by, as many frames a second as the game asks for.
template <class Condition>
int frameUntil(Engine& engine, const Condition& isMet) {
  int count = 0;
  for (auto last = Time::now(); !isMet(); ++count) {
    const int aim = engine.graphics().isHurried() ? 1000 : 60;
    std::this_thread::sleep_until(
        last + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(1.0 / aim)));
    const auto now = Time::now();
    engine.frame(std::chrono::duration<double>(now - last).count());
    last = now;
  }
  return count;
}

// Everything stands in its place, some of it still growing, and fingers count.
bool isPlayable() {
  const auto& grid = GameStateManager::Instance().grid;
  return grid && grid->SyncToGridComplete && !InputLock::isHeld();
}

}  // namespace

int main(int, char** arguments) {
  keepMemory();
  const auto content = std::filesystem::absolute(arguments[0]).parent_path().parent_path() / "content";
  const auto data = std::filesystem::temp_directory_path() / fmt::format("quav_bench_start_{}", getpid());
  for (const char* name : {"first start", "second start"}) {
    GameServerState::Initialize();
    GameServerState::disableServer = true;
    const auto start = Time::now();
    const double busyBefore = busy();
    Engine engine({.display = EngineOptions::Display::offscreen,
                   .sound = EngineOptions::Sound::mixed,
                   .content = content,
                   .data = data,
                   .prepare = [](Assets& assets) {
                     registerGameTypes(assets);
                     assets.prepare({"MainGame/scene"});
                   }});
    engine.graphics().expectPictures(false);  // reading the screen back is the card's work too
    VykAuth::install();
    InputManager::Initialize();
    engine.scene().open(*engine.assets().find<Template>("MainGame/scene"));
    engine.frame(0.01);
    const double shown = since(start);
    int frames = frameUntil(engine, [] { return GameStateManager::Instance().grid.alive(); });
    const double there = since(start);
    frames += frameUntil(engine, isPlayable);
    fmt::print(
        "{}: load screen after {:.2f} s, island after {:.2f} s, playable after {:.2f} s and {} frames;"
        " the main thread was busy for {:.2f} s\n",
        name, shown, there, since(start), frames, busy() - busyBefore);
    for (const auto& [event, values, isAnonymous] : engine.platform().metrics().entries()) {
      if (event.starts_with("time_")) fmt::print("  {} {} ms\n", event, values.at("time"));
    }
    const auto opened = Time::now();
    GameStateManager::Instance().LoadIsland(0, true);
    frames = frameUntil(engine, isPlayable);
    fmt::print("  opening the island again: {:.2f} s and {} frames\n", since(opened), frames);
  }
  GameServerState::Initialize();
  std::filesystem::remove_all(data);
}
