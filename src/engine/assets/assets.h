#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "engine/assets/asset.h"
#include "engine/assets/asset_kinds.h"
#include "engine/assets/background.h"
#include "engine/assets/bundle.h"
#include "engine/assets/download_cache.h"
#include "engine/assets/hash128.h"
#include "engine/scene/component_types.h"
#include "engine/scene/routine.h"

namespace quav {

class Crew;
class Engine;
class Manifest;
class Texture;

// An asset on its way. Await it in a routine, or ask it every frame:
//
//   const std::shared_ptr<Sprite> star = co_await engine().assets().load<Sprite>("ui/icons|star");
template <class T>
class AssetLoad {
 public:
  bool isDone() const { return state_->done; }
  // None when it failed.
  std::shared_ptr<T> asset() const { return std::dynamic_pointer_cast<T>(state_->asset); }

  auto operator co_await() const {
    struct Awaiter : detail::Wait {
      AssetLoad load;
      std::shared_ptr<T> await_resume() const { return load.asset(); }
    };
    return Awaiter{{.ready = [load = *this] { return load.isDone(); }}, *this};
  }

 private:
  friend class Assets;
  struct State {
    std::shared_ptr<Asset> asset;
    bool done = false;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

// Everything that content holds, found by path. Bundle explains the paths.
class Assets final : public ContentContext {
 public:
  explicit Assets(Engine& engine);
  ~Assets() override;

  // What bundles and templates may hold. The layers above add their own before anybody asks for content.
  AssetKinds& kinds() { return kinds_; }
  ComponentTypes& componentTypes() { return componentTypes_; }

  // --- the bundles that are searched; those of the engine's content folder are there by themselves
  void mountFolder(const std::filesystem::path& folder);
  // The files in these folders that are not as they were built, and are left out.
  const std::vector<std::string>& damagedBundles() { return mounted(), damagedBundles_; }
  // Takes the place of the mounted bundle of that name, whose assets stay with their users.
  void mount(std::shared_ptr<Bundle> bundle);
  void unmount(std::string_view name);
  std::shared_ptr<Bundle> bundle(std::string_view name);  // none when it is not mounted

  // That file of the content folder, if it is just this build of the bundle; else none.
  std::shared_ptr<Bundle> packaged(const std::string& file, Hash128 hash) const;

  // --- an asset at once
  // None, and a line in the log, when there is no such asset of that kind or it is damaged.
  template <class T>
  std::shared_ptr<T> find(std::string_view path) {
    return std::dynamic_pointer_cast<T>(find(path, typeOf<T>()));
  }
  std::shared_ptr<Asset> find(std::string_view path, const Type& kind);
  // The same for the fields of templates and data, which throws instead.
  std::shared_ptr<Asset> asset(const std::string& path, const Type& kind) override;

  // --- an asset without holding up the frame
  // It comes in a later step, and is none when it failed. Without a bundle the mounted ones are searched.
  template <class T>
  AssetLoad<T> load(std::string path, std::shared_ptr<Bundle> from = nullptr) {
    return start<T>(std::move(path), std::move(from), [](const auto&) {});
  }
  // Also calls, in every case, but only while the owner lives.
  template <class T>
  AssetLoad<T> load(std::string path, const Tracked* owner, std::function<void(std::shared_ptr<T>)> loaded) {
    return start<T>(std::move(path), nullptr,
                    [owner = owner->liveness(), loaded = std::move(loaded)](const auto& asset) {
                      if (owner.alive()) loaded(asset);
                    });
  }

  // Makes the parts of these assets, and of all that they name, on other threads. Whoever asks for one of
  // them only waits for that one. For what takes long and is needed at once, such as the first scene.
  void prepare(std::vector<std::string> paths);

  // A PNG picture that stands outside of all bundles, such as a download: "file:///folder/picture.png".
  AssetLoad<Texture> loadPicture(const std::string& address);

  // All of that kind that mounted bundles hold in memory.
  template <class T>
  std::vector<std::shared_ptr<T>> loaded() {
    std::vector<std::shared_ptr<T>> all;
    for (const auto& bundle : mounted()) {
      bundle->visitLoaded([&](const std::shared_ptr<Asset>& asset) {
        if (auto fitting = std::dynamic_pointer_cast<T>(asset)) all.push_back(std::move(fitting));
      });
    }
    return all;
  }
  // Lets go of all assets that nobody uses.
  void releaseUnused();

  // --- bundles from elsewhere; see BundleRequest
  const DownloadCache& downloads() const { return downloads_; }
  // The file that an address inside the app's package stands for; empty for all other addresses.
  std::filesystem::path packagedFile(std::string_view address) const;

  void step();

 private:
  friend class BundleRequest;
  template <class T, class Loaded>
  AssetLoad<T> start(std::string path, std::shared_ptr<Bundle> from, Loaded loaded);
  void startLoad(std::string path, const Type& kind, std::shared_ptr<Bundle> from,
                 std::function<void(std::shared_ptr<Asset>)> loaded);

  Engine& engine_;
  AssetKinds kinds_;
  ComponentTypes componentTypes_;
  std::shared_ptr<Manifest> manifestOf(const std::filesystem::path& folder);  // none when it has none
  // Mounts the content folder when first asked for, since by then all kinds are known.
  std::vector<std::shared_ptr<Bundle>>& mounted();
  std::vector<std::shared_ptr<Bundle>> mounted_;
  std::vector<std::string> damagedBundles_;
  bool isContentMounted_ = false;
  struct Packaged {
    Hash128 hash;
    std::shared_ptr<Bundle> bundle;
  };
  std::map<std::string, Packaged> packaged_;  // by file; only those that are known to be sound
  DownloadCache downloads_;
  Background background_;
  std::vector<std::unique_ptr<Crew>> crews_;  // each prepares something
};

template <class T, class Loaded>
AssetLoad<T> Assets::start(std::string path, std::shared_ptr<Bundle> from, Loaded loaded) {
  AssetLoad<T> load;
  startLoad(std::move(path), typeOf<T>(), std::move(from),
            [state = load.state_, loaded = std::move(loaded)](std::shared_ptr<Asset> asset) {
              state->asset = std::move(asset);
              state->done = true;
              loaded(std::dynamic_pointer_cast<T>(state->asset));
            });
  return load;
}

}  // namespace quav
