#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

#include "engine/assets/assets.h"

namespace quav {

// What the game has of one bundle.
class AssetBundleState {
 public:
  enum class State { UNLOADED, LOADING, LOADED, IN_USE };

  AssetBundleState(std::string name, Assets& assets) : name(std::move(name)), assets_(assets) {}

  const std::shared_ptr<Bundle>& getBundle() const { return bundle_; }
  // Takes the loaded bundle, or lets go of it with none. A bundle in use is only let go when that shall not
  // matter; `forceUnload` also takes its assets from those who use them.
  void setBundle(std::shared_ptr<Bundle> bundle, bool forceUnload, bool ignoreInUse);

  // Whether it can only go on once the other one has loaded.
  bool waitsFor(const AssetBundleState& other) const;

  const std::string name;  // of the bundle's file
  State state = State::UNLOADED;
  std::int32_t useCount = 0;                  // loads under way, of the bundle or from it; see BundleUse
  std::shared_ptr<AssetBundleState> awaited;  // a bundle that this one needs, while that loads

 private:
  Assets& assets_;
  std::shared_ptr<Bundle> bundle_;
  std::shared_ptr<Bundle> hidden_;  // the packaged one, which comes back when this one goes
};

// Counts as one use of a bundle for as long as it lives.
class BundleUse {
 public:
  BundleUse() = default;
  explicit BundleUse(std::shared_ptr<AssetBundleState> used) : used_(std::move(used)) { ++used_->useCount; }
  BundleUse(BundleUse&& other) noexcept : used_(std::move(other.used_)) {}
  BundleUse& operator=(BundleUse&& other) noexcept {
    std::swap(used_, other.used_);
    return *this;
  }
  ~BundleUse() { end(); }

  void end();

 private:
  std::shared_ptr<AssetBundleState> used_;
};

}  // namespace quav
