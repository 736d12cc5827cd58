#include <algorithm>

#include "base/containers.h"
#include "base/log.h"
#include "engine/assets/bundle_request.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/assets/plain_assets.h"
#include "foundation/content/global_lookup_manager.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

using DLCError = GlobalLookupManager::DLCError;

constexpr const char* unpacking = "DLC_DECOMPRESSING_CONTENT";
constexpr const char* downloading = "DLC_DOWNLOADING_CONTENT";
constexpr const char* serverManifestName = "Server";

// The manifest stays when its bundle goes.
std::shared_ptr<Manifest> takeManifest(Bundle& bundle) {
  auto manifest = bundle.load<Manifest>(bundle.mainPath());
  bundle.release(Bundle::Objects::keep);
  return manifest;
}

// A record of the master bundle; none, and a line in the log, when it is missing or damaged.
template <class T>
Routine<std::shared_ptr<const T>> loadRecord(Assets& assets, std::shared_ptr<Bundle> master,
                                             std::string_view path) {
  const auto data = co_await assets.load<DataAsset>(std::string(path), master);
  if (!data) co_return nullptr;
  try {
    FieldContext plain;
    const auto record = std::make_shared<T>();
    FieldTraits<T>::read(*record, data->value(), plain);
    co_return record;
  } catch (const std::exception& failure) {
    Output::LogException(GlobalLookupManager::DLC, failure, path);
    co_return nullptr;
  }
}

}  // namespace

RoutineHandle GlobalLookupManager::Startup() { return startRoutine(startUp()); }
RoutineHandle GlobalLookupManager::UpdateDLC(std::int32_t version, std::string url) {
  const bool takesOver = update_.running();
  update_.stop();
  return update_ = startRoutine(update(version, std::move(url), takesOver));
}

Routine<> GlobalLookupManager::startUp() {
  error = DLCError::None;
  load();
  if (const auto bundle = co_await bundleRoutine("Local", true, 0)) localManifest_ = takeManifest(*bundle);
  if (const auto master = co_await bundleRoutine(masterBundle, true, 0)) {
    const auto data = co_await loadRecord<GlobalLookupData>(engine().assets(), master, lookupDataPath);
    if (data) localVersion = static_cast<std::int32_t>(data->version);
    master->release(Bundle::Objects::release);
  }
  save();
}

Routine<> GlobalLookupManager::update(std::int32_t version, std::string url, bool takesOver) {
  // The one before may have told somebody who then asked for this, and goes on to its next wait.
  if (takesOver) co_await nextFrame();

  struct Content {  // goes back to nothing, at the last good address, unless it is installed
    GlobalLookupManager& manager;
    std::string previousURL;
    bool isInstalled = false;
    ~Content() {
      if (isInstalled) return;
      manager.serverManifest_.reset();
      manager.currentDLCURL_ = std::move(previousURL);
    }
  } content{*this, std::exchange(currentDLCURL_, std::move(url))};
  ClearBundles(true, true);
  bundleStates_.clear();  // loads under way notice it
  engine().assets().releaseUnused();

  Output::Log(DLC, "Update DLC: {} => {}", currentVersion(), version);
  content.isInstalled = co_await installLookupData(version);
  if (!content.isInstalled) {
    forgetManifest();
    co_return;
  }
  if (!currentDLCURL_.empty()) {
    std::vector<std::string> needed{currentDLCURL_ + serverManifestName};
    for (const Manifest::Entry& bundle : serverManifest_->bundles()) needed.push_back(bundle.name);
    engine().assets().downloads().dropOthersThan(needed);  // former ones would take room for ever
  }
  save();

  std::vector<std::string> changed;
  for (const auto& [name, hash, dependencies] : serverManifest_->bundles()) {
    Assets& assets = engine().assets();
    if (assets.downloads().holds(name, hash) || (isPackaged(name) && assets.packaged(name, hash))) continue;
    changed.push_back(name);
    const std::string local = localManifest_ ? localManifest_->hash(name).text() : "none";
    if (isPackaged(name))
      Output::Log(DLC, "Prepare DLC Bundle (local: {}): {}", local, name);
    else
      Output::Log(DLC, "NEW DLC Bundle (local: {}, server: {}): {}", local, hash.text(), name);
  }
  try {
    co_await fetchChanged(std::move(changed));
  } catch (...) {
    DoStatusUpdate({"LOADING_DLC_ERROR"});
    throw;
  }
  OnDLCEnded(error == DLCError::None, version);
}

// The manifest and what the master bundle says, or none of it and an error.
Routine<bool> GlobalLookupManager::installLookupData(std::int32_t version) {
  const bool local = currentDLCURL_.empty();
  const std::string_view manifestBundle = local ? "Local" : serverManifestName;
  const DownloadCache& downloads = engine().assets().downloads();
  // What is sound but lacks its content must not come out of the cache again.
  const auto refuse = [&](std::string_view bundle, std::string_view cachedAs) {
    downloads.drop(cachedAs);
    setError(DLCError::RemoteBundle2, "ERROR_DLC_REMOTEBUNDLE_2",
             fmt::format("{} lacks its content", bundle));
  };

  serverManifest_.reset();
  const auto bundle = co_await bundleRoutine(manifestBundle, local, version);
  if (!bundle) co_return false;
  serverManifest_ = takeManifest(*bundle);
  if (!serverManifest_) {
    refuse(manifestBundle, GetURL(local).append(manifestBundle));
    co_return false;
  }

  co_await loadBundle(std::string(masterBundle), false);
  const auto master = (*this)[masterBundle]->getBundle();
  if (!master) co_return false;
  const auto data = co_await loadRecord<GlobalLookupData>(engine().assets(), master, lookupDataPath);
  if (!data) {
    UnloadBundle(masterBundle, false);
    refuse(masterBundle, masterBundle);
    co_return false;
  }
  globalData_ = data;
  serverVersion = static_cast<std::int32_t>(data->version);
  if (master->contains(bundleDataPath)) {
    const auto properties = co_await loadRecord<GlobalBundleData>(engine().assets(), master, bundleDataPath);
    if (properties) globalBundleData_ = properties;
  }
  buildGuidCache();
  UnloadBundle(masterBundle, false);
  co_return true;
}

// What it promised was not there. The server may mend it under the same version.
void GlobalLookupManager::forgetManifest() const {
  if (!currentDLCURL_.empty()) engine().assets().downloads().drop(currentDLCURL_ + serverManifestName);
}

Routine<> GlobalLookupManager::fetchChanged(std::vector<std::string> bundleNames) {
  DoStatusUpdate({unpacking, 0, 1});
  const auto firstDownload = std::ranges::stable_partition(
      bundleNames, [this](const std::string& name) { return isPackaged(name); });
  std::vector<std::string> downloads(firstDownload.begin(), firstDownload.end());
  bundleNames.erase(firstDownload.begin(), firstDownload.end());
  for (const bool local : {true, false}) {
    std::vector<std::string>& names = local ? bundleNames : downloads;
    if (names.empty()) continue;
    const char* status = local ? unpacking : downloading;
    const BundleSizes sizes = co_await fetchSizes(local);
    DoStatusUpdate({status, 0, 1});
    if (co_await UpdateBundles(std::move(names), sizes, local)) DoStatusUpdate({status, 1, 1});
  }
}

// Empty when there is no such list: nobody is asked about a download of unknown size.
Routine<GlobalLookupManager::BundleSizes> GlobalLookupManager::fetchSizes(bool local) {
  const std::string address = GetURL(local) + "bundles.json";
  std::vector<std::byte> text;
  if (!local) {
    const HttpAnswer answer = co_await engine().http().send(address);
    if (!answer.isSuccess()) co_return BundleSizes();
    const auto body = std::as_bytes(std::span(answer.body));
    text.assign(body.begin(), body.end());
  }
  BundleSizes sizes;
  try {
    const Value list = parseJson(local ? readFile(engine().assets().packagedFile(address)) : text);
    for (const auto& [name, entry] : list.table()) {
      const Value* size = entry.table().find("size");
      if (size && std::in_range<std::uint32_t>(size->integer())) sizes[name] = size->integer();
    }
  } catch (const std::exception& failure) {
    Output::LogException(DLC, failure, address);
  }
  co_return sizes;
}

// Gives false, with an error, when it did not come to its end.
Routine<bool> GlobalLookupManager::UpdateBundles(std::vector<std::string> bundleNames,
                                                 const BundleSizes& sizes, bool expectingLocal) {
  std::int64_t total = 0;
  for (const std::string& name : bundleNames) {
    if (const auto size = sizes.find(name); size != sizes.end()) total += size->second;
  }
  if (!expectingLocal && total > 0) {
    const std::string size = ConvertToHumanReadable(total);
    Output::Log("", "DOWNLOADING: {} - {}", total, size);
    if (const auto ask = OnRequestLargeDownload) {
      largeDownloadResponse_.reset();
      ask(size);
      co_await until([this] { return largeDownloadResponse_.has_value(); });
      if (!*largeDownloadResponse_) {
        const std::string refusal = "User cancelled large download.";
        Output::LogError(DLC, "{}", refusal);
        setError(DLCError::RemoteBundle4, "ERROR_DLC_REMOTEBUNDLE_4", refusal);
        co_return false;
      }
    }
  }

  const float part = 100.0f / static_cast<float>(bundleNames.size());
  float done = 0;
  for (const std::string& name : bundleNames) {
    const auto request = LoadFromLocalOrCacheOrDownload(name);
    request->send();
    const auto tell = [&] {
      const auto progress = static_cast<float>(request->progress());
      DoStatusUpdate(
          {expectingLocal ? unpacking : downloading, done + progress * part, 100, name, progress, &sizes});
    };
    for (; !request->isDone(); co_await nextFrame()) tell();
    tell();
    done += part;
    if (request->bundle()) {
      request->bundle()->release(Bundle::Objects::release);  // its copy in the download cache remains
    } else if (!globalBundleData_ || globalBundleData_->GetProperty(name).required) {
      forgetManifest();
      fail(DLCError::RemoteBundle3, name, *request);
      co_return false;
    }
  }
  co_return true;
}

GlobalLookupManager::BundleCollections GlobalLookupManager::GetBundleCollections(const GlobalLookupData& data,
                                                                                 const Manifest& manifest) {
  const DownloadCache& downloads = Engine::current().assets().downloads();
  BundleCollections collections;
  const auto has = [](const std::vector<std::string>& names, const std::string& name) {
    return contains(names, name);
  };
  for (const bool preload : {true, false}) {
    std::vector<std::string>& names = preload ? collections.initial : collections.remaining;
    const auto add = [&](const std::string& name) {
      if (has(collections.initial, name) || has(names, name) || downloads.holds(name, manifest.hash(name)))
        return false;
      names.push_back(name);
      return true;
    };
    for (const BundleInfo& bundle : data.bundleInfo) {
      if (bundle.preload != preload || !add(bundle.bundleName)) continue;
      for (const std::string& dependency : manifest.dependencies(bundle.bundleName)) add(dependency);
    }
  }
  return collections;
}

}  // namespace quav
