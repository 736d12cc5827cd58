#pragma once

#include <memory>

#include "engine/assets/asset.h"
#include "foundation/singletons/per_engine.h"

namespace quav {

// An asset that exists once, such as the static data. None until whoever loads it has set it. T names the
// place of its one file in a constant SettingsAssetPath.
template <class T>
class SingletonSettingsAssetWithPath : public Asset {
 public:
  static const std::shared_ptr<T>& Instance() { return *instance(); }
  static void SetInstance(std::shared_ptr<T> asset) { *instance() = std::move(asset); }

 private:
  static PerEngine<std::shared_ptr<T>>& instance() {
    static auto& instance = *new PerEngine<std::shared_ptr<T>>;
    return instance;
  }
};

}  // namespace quav
