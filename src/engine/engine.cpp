#include "engine/engine.h"

#include <cmath>

#include "base/log.h"
#include "engine/animator/animators.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio.h"
#include "engine/engine_types.h"
#include "engine/graphics/graphics.h"
#include "engine/http/http.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/platform/platform.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene.h"
#include "engine/text/glyph_atlas.h"
#include "engine/tween/tweens.h"
#include "engine/ui/pointer.h"

namespace quav {
namespace {

Engine* currentEngine = nullptr;

const Clock& clockOf(const EngineOptions& options, ManualClock& simulated) {
  static const SystemClock systemClock;
  if (!options.simulatedSince) return options.clock ? *options.clock : systemClock;
  simulated.calendar = *options.simulatedSince;
  return simulated;
}

std::unique_ptr<Assets> assetsOf(Engine& engine) {
  auto assets = std::make_unique<Assets>(engine);
  registerEngineTypes(assets->componentTypes());
  return assets;
}

}  // namespace

Engine::Engine(EngineOptions options)
    : options_(std::move(options)),
      clock_(clockOf(options_, simulated_)),
      platform_(std::make_unique<Platform>(*this)),
      http_(std::make_unique<Http>(*this)),
      assets_(assetsOf(*this)),
      preparation_(std::async(std::launch::async,
                              [this] {
                                if (options_.prepare) options_.prepare(*assets_);
                              })),
      graphics_(std::make_unique<Graphics>(*this)),
      glyphs_(std::make_unique<GlyphAtlas>()),
      audio_(std::make_unique<Audio>(*this)),
      physics_(std::make_unique<Physics>(*this)),
      input_(std::make_unique<Input>(*this)),
      pointer_(std::make_unique<Pointer>(*this)),
      tweens_(std::make_unique<Tweens>(*this)),
      animators_(std::make_unique<Animators>(*this)),
      routines_(std::make_unique<RoutineRunner>()),
      scene_(std::make_unique<Scene>(*this)) {
  if (currentEngine) throw Error("there is an engine already");
  preparation_.get();
  currentEngine = this;
}

Engine::~Engine() {
  scene_->destroyAll();
  currentEngine = nullptr;
}

Engine& Engine::current() {
  if (!currentEngine) throw NullAccessError("no engine is running");
  return *currentEngine;
}
bool Engine::exists() { return currentEngine != nullptr; }

void Engine::frame(double delta) {
  unscaledDelta_ = delta;
  delta_ = delta * timeScale_;
  time_ += delta_;
  ++frameNumber_;
  routines_->begin(time_);

  runPosted();
  input_->sample();
  pointer_->dispatch();
  scene_->startNew();
  scene_->frame();
  assets_->step();
  platform_->step();
  http_->step();
  routines_->step();
  tweens_->step();
  animators_->step();
  scene_->lateFrame();
  audio_->step(delta);
  graphics_->draw();
  routines_->stepEndOfFrame();
  scene_->destroyLeaving();

  unscaledTime_ += delta;
  simulated_.boot = std::llround(unscaledTime_ * 1000);
  simulated_.calendar = options_.simulatedSince.value_or(0) + simulated_.boot;
}

void Engine::post(std::function<void()> call) {
  const std::scoped_lock lock(postedMutex_);
  posted_.push_back(std::move(call));
}

void Engine::runPosted() {
  std::vector<std::function<void()>> calls;
  {
    const std::scoped_lock lock(postedMutex_);
    calls.swap(posted_);
  }
  for (const auto& call : calls) {
    try {
      call();
    } catch (...) {
      Log::currentException("a posted call failed");
    }
  }
}

}  // namespace quav
