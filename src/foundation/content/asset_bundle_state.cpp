#include "foundation/content/asset_bundle_state.h"

namespace quav {

void AssetBundleState::setBundle(std::shared_ptr<Bundle> bundle, bool forceUnload, bool ignoreInUse) {
  if (state == State::IN_USE && !ignoreInUse) return;
  if (!bundle && !bundle_) return;  // not even while it loads
  if (!bundle) {
    if (useCount != 0 && !ignoreInUse) return;
    if (assets_.bundle(bundle_->name()) == bundle_) {
      assets_.unmount(bundle_->name());
      if (hidden_) assets_.mount(std::move(hidden_));
    }
    hidden_.reset();
    bundle_->release(forceUnload ? Bundle::Objects::release : Bundle::Objects::keep);
  }
  // Mounted, its assets are also found by path, and by those of other bundles. The master bundle holds none.
  if (bundle && !bundle_ && name == bundle->name() + ".bundle") {
    hidden_ = assets_.bundle(bundle->name());
    assets_.mount(bundle);
  }
  bundle_ = std::move(bundle);
  state = bundle_ ? State::LOADED : State::UNLOADED;
}

bool AssetBundleState::waitsFor(const AssetBundleState& other) const {
  const AssetBundleState* waiting = this;
  while (waiting && waiting != &other) waiting = waiting->awaited.get();
  return waiting != nullptr;
}

void BundleUse::end() {
  if (!used_) return;
  using State = AssetBundleState::State;
  if (--used_->useCount <= 0 && used_->state == State::IN_USE) used_->state = State::LOADED;
  used_.reset();
}

}  // namespace quav
