#include "foundation/singletons/static_updater.h"

#include <algorithm>

#include "base/log.h"
#include "engine/engine.h"
#include "engine/scene/scene.h"

namespace quav {

void StaticUpdater::Add(std::string name, StaticUpdate callback) {
  if (!Engine::exists()) return;
  Scene& scene = Engine::current().scene();
  StaticUpdater* updater = scene.first<StaticUpdater>();
  if (!updater) {
    updater = &scene.create("StaticUpdater").add<StaticUpdater>();
    updater->object().setKept(true);
  }
  updater->updaters_.emplace_back(std::move(name), std::move(callback));
}

void StaticUpdater::Remove(std::string_view name) {
  StaticUpdater* updater = Engine::exists() ? Engine::current().scene().first<StaticUpdater>() : nullptr;
  if (!updater) return;
  const auto found =
      std::ranges::find(updater->updaters_, name, [](const auto& entry) { return entry.first; });
  if (found != updater->updaters_.end()) updater->updaters_.erase(found);
}

void StaticUpdater::OnFrame() {
  for (std::size_t i = 0; i < updaters_.size(); ++i) {
    const auto [name, callback] = updaters_[i];  // a copy, since the call may take it out
    try {
      callback();
    } catch (...) {
      Log::currentException(name);
    }
  }
}

void StaticUpdater::OnAppQuitting() { object().destroy(); }

}  // namespace quav
