#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/event.h"
#include "base/ordered_map.h"
#include "engine/scene/routine.h"
#include "foundation/content/asset_bundle_state.h"
#include "foundation/content/lookup_data.h"
#include "foundation/content/object_ref.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class BundleRequest;
class Manifest;
template <class T>
class ObjLoadRequest;

// Keeps the game's content in step with the content server, and finds the assets that references name.
//
// Every build of the content has a version, a manifest with the hash of each bundle, and a master bundle that
// says which bundle holds which asset. A bundle comes from the app's package when that has it with the
// server's hash, else from the server, and stays in the download cache.
class GlobalLookupManager : public SingletonBehaviour<GlobalLookupManager> {
 public:
  static constexpr std::string_view DLC = "KQ.DLC";

  enum class DLCError {
    None,
    LocalManifest,
    RemoteManifest,
    LocalBundle,
    RemoteBundle,
    UnbundledReference,  // no bundle holds what a reference names; only that load fails
    RemoteBundle1,       // a bundle cannot be loaded
    RemoteBundle2,       // nor the manifest or the master bundle
    RemoteBundle3,       // nor one that an update needs
    RemoteBundle4,       // the player declined a large download
  };
  using BundleSizes = std::map<std::string, std::int64_t, std::less<>>;  // in bytes
  // Done to numerator/denominator, if that is not 0.
  struct StatusUpdate {
    std::string status;  // a key for a text
    float numerator = 0, denominator = 0;
    std::string info{};  // the bundle's name
    float downloadProgress = 0;
    const BundleSizes* bundleSizes = nullptr;
  };

  // --- the packaged content at start-up, then the one that the server announces; await them
  RoutineHandle Startup();
  // An empty address, which otherwise ends with "/", stands for the packaged content. An update ends the one
  // before it, wherever that stands.
  RoutineHandle UpdateDLC(std::int32_t version, std::string url);
  Event<const StatusUpdate&> OnStatusUpdate;
  // Asked with the size as text before anything is downloaded whose size is known. While nobody is set to
  // answer, with SetLargeDownloadResponse, nobody is asked.
  std::function<void(const std::string& size)> OnRequestLargeDownload;
  void SetLargeDownloadResponse(bool accepted) { largeDownloadResponse_ = accepted; }
  Event<bool, std::int32_t> OnDLCEnded;  // whether no error is set, and the version asked for

  // --- an error stays until it is set to None. Until then nothing loads that needs other bundles, and
  // whoever asks for an object in a bundle that is not loaded yet gets the error
  DLCError error = DLCError::None;
  void setError(DLCError error, const std::string& description, const std::string& debug);
  Event<DLCError, const std::string&, const std::string&> OnError;

  // --- what there is
  std::int32_t serverVersion = 0, localVersion = 0;  // 1 when nobody knows
  std::int32_t currentVersion() const { return serverVersion > 1 ? serverVersion : localVersion; }
  bool IsReady() const { return serverManifest_ && globalData_; }
  std::string GetURL(bool local) const;  // a bundle's name comes right behind it
  // What is not in the download cache yet: bundles to be preloaded, and all others, each with those it
  // depends on.
  struct BundleCollections {
    std::vector<std::string> initial, remaining;
  };
  static BundleCollections GetBundleCollections(const GlobalLookupData& data, const Manifest& manifest);

  // --- the objects that references name; see ObjLoadRequest
  template <class T>
  std::shared_ptr<ObjLoadRequest<T>> LoadObjectAsync(const ObjectRef<T>& reference);
  // Empty, and logged, when no bundle has it.
  std::string getBundleName(const ObjectRefBase& reference) const;

  // --- bundles by file name. They load with what they hold, and stay until somebody unloads them
  RoutineHandle LoadBundleAsync(std::string bundleName, bool loadDependencies);
  void loadPackaged();  // all that came with the game, which costs next to nothing
  bool IsBundleLoaded(std::string_view bundleName) const;
  const std::shared_ptr<AssetBundleState>& operator[](std::string_view bundleName);
  // Does nothing while the bundle is in use. `forceUnload` also takes its objects from those who have them.
  void UnloadBundle(std::string_view bundleName, bool forceUnload);
  void UnloadBundle(const ObjectRefBase& reference, bool forceUnload);
  void ClearBundles(bool forceUnload, bool ignoreInUse);

  void OnDestroyed() override;

  static std::string ConvertToHumanReadable(std::int64_t bytes);  // "1.2kb"

 private:
  template <class T>
  friend class ObjLoadRequest;

  struct BundleObj {
    BundleInfo Info;
    std::string Path;
  };
  // Where a reference leads, its bundle loaded; without a bundle when it failed.
  struct Source {
    std::shared_ptr<Bundle> bundle;
    std::string path;
    DLCError error = DLCError::None;
    BundleUse use;
  };

  // State between runs. The file is only a cache, so that failures do no harm.
  void load();
  void save() const;

  // Fetching, in global_lookup_manager.cpp.
  void DoStatusUpdate(const StatusUpdate& update) const { OnStatusUpdate(update); }
  Routine<std::shared_ptr<Bundle>> bundleRoutine(std::string_view bundleName, bool local,
                                                 std::int32_t version);
  bool isPackaged(const std::string& bundleName) const;  // with the server's hash
  std::shared_ptr<BundleRequest> LoadFromLocalOrCacheOrDownload(const std::string& bundleName) const;
  void fail(DLCError error, std::string_view bundleName, const BundleRequest& request);

  // Updates, in global_lookup_update.cpp.
  Routine<> startUp();
  Routine<> update(std::int32_t version, std::string url, bool takesOver);
  Routine<bool> installLookupData(std::int32_t version);
  void forgetManifest() const;
  Routine<> fetchChanged(std::vector<std::string> bundleNames);
  Routine<BundleSizes> fetchSizes(bool local);
  Routine<bool> UpdateBundles(std::vector<std::string> bundleNames, const BundleSizes& sizes,
                              bool expectingLocal);

  // Loading, in global_lookup_loading.cpp.
  Routine<> loadBundle(std::string bundleName, bool loadDependencies);
  Routine<bool> loadDependenciesOf(std::shared_ptr<AssetBundleState> state);
  void buildGuidCache();
  const BundleObj* find(const ObjectRefBase& reference) const;
  void tellOfLoad(const ObjectRefBase& reference, const std::string& typeName) const;
  Routine<Source> open(ObjectRefBase reference);

  std::shared_ptr<Manifest> localManifest_, serverManifest_;
  std::shared_ptr<const GlobalLookupData> globalData_;
  std::shared_ptr<const GlobalBundleData> globalBundleData_;
  std::string currentDLCURL_;
  RoutineHandle update_;
  std::optional<bool> largeDownloadResponse_;
  OrderedMap<std::string, std::shared_ptr<AssetBundleState>> bundleStates_;
  std::unordered_map<std::string, BundleObj> guid2BundleObj_;
};

}  // namespace quav
