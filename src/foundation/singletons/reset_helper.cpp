#include "foundation/singletons/reset_helper.h"

#include <algorithm>
#include <vector>

#include "engine/scene/routine.h"
#include "foundation/log/output.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {
namespace {

struct State {
  std::vector<IResettable*> resettables;  // none in the place of those that ended
  bool isResetting = false;
};
PerEngine<State>& state() {
  static auto& state = *new PerEngine<State>;
  return state;
}

void destroySingletons(Scene& scene) {
  const auto all = scene.all<SingletonBehaviourBase>(Inactive::include);
  for (const auto& singleton : std::vector<Ref<SingletonBehaviourBase>>(all.begin(), all.end())) {
    if (singleton) singleton->object().destroyNow();  // an earlier one may have taken it along
  }
}

// Those that register meanwhile are called too.
void callResettables() {
  auto& resettables = state()->resettables;
  for (std::size_t i = 0; i < resettables.size(); ++i) {
    if (!resettables[i]) continue;
    try {
      resettables[i]->OnReset();
    } catch (const std::exception& failure) {
      Output::LogException(ResetHelper::RESET, failure, "OnReset failed");
    }
  }
  resettables.clear();
}

Routine<> load(Scene& scene, std::string name) {
  try {
    co_await scene.load(name + "/scene");
  } catch (const std::exception& failure) {
    Output::LogException(ResetHelper::RESET, failure, "The scene " + name + " cannot be loaded");
    scene.clear();
  }
}

// Whatever fails, the reset goes on to its end: half of one would leave a dead game.
Routine<> reset(Scene& scene, std::string emptyScene, std::string nextScene,
                std::function<void()> completed) {
  co_await load(scene, emptyScene);
  Output::Log(ResetHelper::RESET, "[RESET HELPER] - Scene Is Cleared");
  destroySingletons(scene);
  Output::Log(ResetHelper::RESET, "[RESET HELPER] - Singletons Cleared");
  callResettables();
  Output::Log(ResetHelper::RESET, "[RESET HELPER] - IResettables Cleared");
  co_await load(scene, nextScene);
  try {
    if (completed) completed();
  } catch (const std::exception& failure) {
    Output::LogException(ResetHelper::RESET, failure, "What follows the reset failed");
  }
  state()->isResetting = false;
}

}  // namespace

IResettable::~IResettable() { std::ranges::replace(state()->resettables, this, nullptr); }

void ResetHelper::Reset(const std::string& emptyScene, const std::string& nextScene,
                        std::function<void()> completeCallback) {
  if (IsResetting()) return quav::Log::error("Reset is being called more than once");
  state()->isResetting = true;
  Engine& engine = Engine::current();
  engine.routines().start(reset(engine.scene(), emptyScene, nextScene, std::move(completeCallback)));
}

bool ResetHelper::IsResetting() { return state()->isResetting; }

void ResetHelper::Register(IResettable& resettable) { state()->resettables.push_back(&resettable); }

}  // namespace quav
