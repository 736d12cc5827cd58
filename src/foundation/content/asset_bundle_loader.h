#pragma once

#include <memory>
#include <string>

#include "base/log.h"
#include "engine/assets/assets.h"
#include "engine/assets/bundle_request.h"
#include "engine/engine.h"

namespace quav {

// Takes one asset out of a bundle at any address, apart from the game's own content. The download cache keeps
// the bundle until another version is asked for.
struct AssetBundleLoader {
  // The bundle's main asset when no path is given; none, which is logged, when it fails.
  template <class T>
  static Routine<std::shared_ptr<T>> LoadBundle(std::string url, int version, std::string path) {
    Engine& engine = Engine::current();
    const auto request = BundleRequest::cached(engine, std::move(url), version);
    request->send();
    co_await until([request] { return request->isDone(); });
    const auto bundle = request->bundle();
    if (!bundle) {
      Log::error("{}", request->error());
      co_return nullptr;
    }
    auto asset = co_await engine.assets().load<T>(path.empty() ? bundle->mainPath() : path, bundle);
    bundle->release(Bundle::Objects::keep);
    co_return asset;
  }
};

}  // namespace quav
