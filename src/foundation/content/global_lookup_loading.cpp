#include "base/log.h"
#include "engine/assets/bundle_request.h"
#include "engine/assets/manifest.h"
#include "foundation/content/global_lookup_manager.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

using BundleState = AssetBundleState::State;

// Whatever ends the load early, others must not wait for it for ever.
class Loading {
 public:
  explicit Loading(AssetBundleState& bundle) : bundle_(bundle) { bundle.state = BundleState::LOADING; }
  Loading(const Loading&) = delete;
  ~Loading() {
    if (bundle_.state == BundleState::LOADING) bundle_.state = BundleState::UNLOADED;
  }

 private:
  AssetBundleState& bundle_;
};

}  // namespace

// --- bundles

const std::shared_ptr<AssetBundleState>& GlobalLookupManager::operator[](std::string_view bundleName) {
  auto& state = bundleStates_[bundleName];
  if (!state) state = std::make_shared<AssetBundleState>(std::string(bundleName), engine().assets());
  return state;
}

bool GlobalLookupManager::IsBundleLoaded(std::string_view bundleName) const {
  const auto* state = bundleStates_.find(bundleName);
  return state && ((*state)->state == BundleState::LOADED || (*state)->state == BundleState::IN_USE);
}

void GlobalLookupManager::UnloadBundle(std::string_view bundleName, bool forceUnload) {
  Log::routineWarning("Unload Bundle : {}", bundleName);
  (*this)[bundleName]->setBundle(nullptr, forceUnload, false);
}
void GlobalLookupManager::UnloadBundle(const ObjectRefBase& reference, bool forceUnload) {
  if (const BundleObj* found = find(reference)) return UnloadBundle(found->Info.bundleName, forceUnload);
  Output::LogError(DLC, "Error GUID not found? guid='{}'", reference.guid);
}

void GlobalLookupManager::ClearBundles(bool forceUnload, bool ignoreInUse) {
  Output::Log(DLC, "Unloading Bundles");
  for (const auto& [name, state] : bundleStates_) {
    Output::Log(DLC, "Unloading bundles: {}", name);
    state->setBundle(nullptr, forceUnload, ignoreInUse);
  }
  Output::Log(DLC, "Bundles Unloaded");
}

RoutineHandle GlobalLookupManager::LoadBundleAsync(std::string bundleName, bool loadDependencies) {
  return startRoutine(loadBundle(std::move(bundleName), loadDependencies));
}

void GlobalLookupManager::loadPackaged() {
  if (!serverManifest_) return;
  for (const auto& [name, hash, dependencies] : serverManifest_->bundles()) {
    if (name != masterBundle && isPackaged(name) && engine().assets().packaged(name, hash)) {
      LoadBundleAsync(name, false);
    }
  }
}

Routine<> GlobalLookupManager::loadBundle(std::string bundleName, bool loadDependencies) {
  if (IsBundleLoaded(bundleName)) co_return;
  const std::shared_ptr<AssetBundleState> state = (*this)[bundleName];
  BundleUse use(state);
  Log::routineWarning("LoadBundleAsync : {}", bundleName);
  if (state->state == BundleState::LOADING) {
    co_await until([state] { return state->state != BundleState::LOADING; });
    co_return;
  }

  const Loading loading(*state);
  DoStatusUpdate({"DLC_PREPARING_CONTENT"});
  if (loadDependencies && serverManifest_) {
    const bool areThere = co_await loadDependenciesOf(state);
    if (!areThere) co_return;
  }
  const auto request = LoadFromLocalOrCacheOrDownload(bundleName);
  request->send();
  co_await until([request] { return request->isDone(); });

  const auto* current = bundleStates_.find(bundleName);
  if (!current || *current != state) {  // an update has begun, and wants none of the old bundles
    if (request->bundle()) request->bundle()->release(Bundle::Objects::release);
    co_return;
  }
  const auto properties =
      globalBundleData_ ? globalBundleData_->GetProperty(bundleName) : GlobalBundleData::BundleProperty();
  use.end();
  if (request->bundle()) {
    state->setBundle(request->bundle(), false, false);
  } else if (properties.required || properties.serverOnly) {
    fail(DLCError::RemoteBundle1, bundleName, *request);
    co_return;
  }
  co_await nextFrame();
}

// Gives false at the first one after which there is an error.
Routine<bool> GlobalLookupManager::loadDependenciesOf(std::shared_ptr<AssetBundleState> state) {
  const auto manifest = serverManifest_;
  for (const std::string& name : manifest->dependencies(state->name)) {
    const std::shared_ptr<AssetBundleState> dependency = (*this)[name];
    // Two that need each other must not wait for each other.
    if (!IsBundleLoaded(name) && !dependency->waitsFor(*state)) {
      state->awaited = dependency;
      co_await loadBundle(name, false);
      state->awaited.reset();
    }
    if (error != DLCError::None) co_return false;
  }
  co_return true;
}

// --- references

void GlobalLookupManager::buildGuidCache() {
  Output::Log(DLC, "DLC BuildGuidCache");
  guid2BundleObj_.clear();
  const auto& bundles = globalData_->bundleInfo;
  for (const auto& [guid, entry] : globalData_->GUIDS) {
    const bool hasBundle = std::cmp_less(entry.bundleIndex, bundles.size()) && entry.bundleIndex >= 0;
    if (!hasBundle ||
        !guid2BundleObj_.try_emplace(entry.key, bundles[entry.bundleIndex], entry.path).second) {
      Output::LogError(DLC, "Couldn't add GUID key: {}", entry.path);
    }
  }
}

const GlobalLookupManager::BundleObj* GlobalLookupManager::find(const ObjectRefBase& reference) const {
  const auto found = guid2BundleObj_.find(reference.guid);
  return found == guid2BundleObj_.end() ? nullptr : &found->second;
}

std::string GlobalLookupManager::getBundleName(const ObjectRefBase& reference) const {
  if (const BundleObj* found = find(reference)) return found->Info.bundleName;
  Output::LogError(DLC, "Error GUID not found (weak referenced object not bundled)? guid='{}' IS NULL",
                   reference.guid);
  return "";
}

void GlobalLookupManager::tellOfLoad(const ObjectRefBase& reference, const std::string& typeName) const {
  if (const auto* known = globalData_ ? globalData_->GetPath(reference.guid) : nullptr) {
    return Output::Log(DLC, "{} {}", reference.guid, known->path);
  }
  Output::LogError(DLC, "Can't Load Object TYPE:{} GUID:{} did you forget to add it to an asset bundle?",
                   typeName, reference.guid);
}

Routine<GlobalLookupManager::Source> GlobalLookupManager::open(ObjectRefBase reference) {
  Source source;
  const std::string bundleName = getBundleName(reference);
  if (bundleName.empty()) {
    source.error = DLCError::UnbundledReference;
    co_return source;
  }
  source.path = find(reference)->Path;
  if (!IsBundleLoaded(bundleName)) {
    co_await loadBundle(bundleName, true);
    source.error = error;
    if (error != DLCError::None) co_return source;
  }
  const std::shared_ptr<AssetBundleState> state = (*this)[bundleName];
  if (!state->getBundle()) co_return source;  // one that the game can do without
  source.use = BundleUse(state);
  source.bundle = state->getBundle();
  state->state = BundleState::IN_USE;
  co_await nextFrame();
  co_return source;
}

}  // namespace quav
