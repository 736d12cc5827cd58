#pragma once

#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "base/clock.h"
#include "base/ref.h"
#include "engine/math.h"

namespace quav {

class Animators;
class Assets;
class Audio;
class GlyphAtlas;
class Graphics;
class Http;
class Input;
class Physics;
class Platform;
class Pointer;
class RoutineRunner;
class Scene;
class Tweens;

struct EngineOptions {
  enum class Display { none, offscreen, window };
  enum class Sound { none, mixed, device };  // mixed: only worked out, for a file or a test

  Display display = Display::none;
  Sound sound = Sound::none;
  IVec2 size{1280, 720};
  std::string title = "Quav";
  std::filesystem::path content{};  // the built bundles
  std::filesystem::path data{};     // what the program keeps between runs; nothing is kept when empty
  const Clock* clock = nullptr;     // the system's when unset
  // Instead of a clock: the calendar begins there and goes with the frames, so that a run can be repeated.
  std::optional<std::int64_t> simulatedSince{};
  // Called on another thread while the display opens, which takes long: the time to name the game's own
  // classes and to prepare what is shown first.
  std::function<void(Assets&)> prepare{};
};

// One running game: the scene, everything that serves it, and the order of a frame.
class Engine : public Tracked {
 public:
  explicit Engine(EngineOptions options = {});
  Engine(const Engine&) = delete;
  ~Engine();

  // The engine of this process, for single instances that are made on first use. Throws when there is none.
  static Engine& current();
  static bool exists();

  const EngineOptions& options() const { return options_; }

  // Everything that happens in one frame, `delta` seconds after the last.
  void frame(double delta);

  const Clock& clock() const { return clock_; }
  // As if the device had slept for so long; nothing else goes on meanwhile.
  void passTime(std::int64_t millis) { clock_.ahead += millis; }
  double time() const { return time_; }    // seconds of frames since the start
  double delta() const { return delta_; }  // of this frame
  // How fast the game's time goes by: 0 halts it, though frames go on, `delta` long without the scale.
  double timeScale() const { return timeScale_; }
  void setTimeScale(double scale) { timeScale_ = scale; }
  double unscaledDelta() const { return unscaledDelta_; }
  long frameNumber() const { return frameNumber_; }

  // Runs the call at the start of the next frame. May be used from any thread.
  void post(std::function<void()> call);

  void quit() { quitting_ = true; }
  bool isQuitting() const { return quitting_; }

  Scene& scene() { return *scene_; }
  RoutineRunner& routines() { return *routines_; }
  Input& input() { return *input_; }
  Pointer& pointer() { return *pointer_; }
  Tweens& tweens() { return *tweens_; }
  Animators& animators() { return *animators_; }
  Physics& physics() { return *physics_; }
  Graphics& graphics() { return *graphics_; }
  GlyphAtlas& glyphs() { return *glyphs_; }
  Audio& audio() { return *audio_; }
  Assets& assets() { return *assets_; }
  Http& http() { return *http_; }
  Platform& platform() { return *platform_; }

 private:
  void runPosted();

  EngineOptions options_;
  ManualClock simulated_;
  ShiftedClock clock_;
  double unscaledTime_ = 0;
  double time_ = 0, delta_ = 0, unscaledDelta_ = 0, timeScale_ = 1;
  long frameNumber_ = 0;
  bool quitting_ = false;

  std::mutex postedMutex_;
  std::vector<std::function<void()>> posted_;

  // Destroyed from the last to the first: the scene goes while all that serves it still stands.
  std::unique_ptr<Platform> platform_;
  std::unique_ptr<Http> http_;
  std::unique_ptr<Assets> assets_;
  std::future<void> preparation_;  // of the assets; over when the engine stands
  std::unique_ptr<Graphics> graphics_;
  std::unique_ptr<GlyphAtlas> glyphs_;
  std::unique_ptr<Audio> audio_;
  std::unique_ptr<Physics> physics_;
  std::unique_ptr<Input> input_;
  std::unique_ptr<Pointer> pointer_;
  std::unique_ptr<Tweens> tweens_;
  std::unique_ptr<Animators> animators_;
  std::unique_ptr<RoutineRunner> routines_;
  std::unique_ptr<Scene> scene_;
};

}  // namespace quav
