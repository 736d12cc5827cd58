#include "engine/assets/assets.h"

#include <algorithm>

#include "base/log.h"
#include "engine/assets/files.h"
#include "engine/engine.h"
#include "engine/engine_types.h"
#include "engine/graphics/shader.h"
#include "engine/graphics/texture.h"

namespace quav {

Assets::Assets(Engine& engine)
    : engine_(engine),
      downloads_(engine.options().data.empty() ? std::filesystem::path()
                                               : engine.options().data / "bundles") {
  registerEngineTypes(componentTypes_);
  registerEngineKinds(kinds_, componentTypes_);
}

Assets::~Assets() = default;

// --- bundles

std::vector<std::shared_ptr<Bundle>>& Assets::mounted() {
  if (!std::exchange(isContentMounted_, true) && !engine_.options().content.empty()) {
    mountFolder(engine_.options().content);
  }
  return mounted_;
}

void Assets::mountFolder(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  std::error_code failure;
  for (const auto& entry : std::filesystem::directory_iterator(folder, failure)) {
    if (entry.path().extension() == ".bundle") files.push_back(entry.path());
  }
  if (failure) return Log::error("the content folder {} cannot be read", folder.string());
  std::ranges::sort(files);
  for (const auto& file : files) {
    try {
      mount(std::make_shared<Bundle>(readFile(file), kinds_, *this));
    } catch (...) {
      Log::currentException(file.filename().string());
    }
  }
}

void Assets::mount(std::shared_ptr<Bundle> bundle) {
  unmount(bundle->name());
  mounted().push_back(std::move(bundle));
}

void Assets::unmount(std::string_view name) {
  std::erase_if(mounted(), [&](const auto& bundle) { return bundle->name() == name; });
}

std::shared_ptr<Bundle> Assets::bundle(std::string_view name) {
  const auto found =
      std::ranges::find(mounted(), name, [](const auto& bundle) -> auto& { return bundle->name(); });
  return found == mounted().end() ? nullptr : *found;
}

void Assets::releaseUnused() {
  for (const auto& bundle : mounted()) bundle->releaseUnused();
}

std::filesystem::path Assets::packagedFile(std::string_view address) const {
  constexpr std::string_view folder = "!/assets/DLC/";
  const auto end = address.find(folder);
  if (!address.starts_with("jar:file://") || end == address.npos) return {};
  const std::filesystem::path name = address.substr(end + folder.size());
  // The rest may have come from a server, and must not lead out of the folder.
  return name == name.filename() ? engine_.options().content / name : std::filesystem::path();
}

// --- assets

std::shared_ptr<Asset> Assets::find(std::string_view path, const Type& kind) {
  if (&kind == &typeOf<Shader>()) {
    if (auto builtIn = Shader::builtIn(path)) return builtIn;
  }
  if (const auto from = bundle(path.substr(0, path.find('/')))) return from->load(path, kind);
  Log::warning("no bundle is mounted that could have the {} {}", kind.name(), path);
  return nullptr;
}

std::shared_ptr<Asset> Assets::asset(const std::string& path, const Type& kind) {
  if (auto found = find(path, kind)) return found;
  throw NotFoundError(fmt::format("there is no {} {}", kind.name(), path));
}

void Assets::startLoad(std::string path, const Type& kind, std::shared_ptr<Bundle> from,
                       std::function<void(std::shared_ptr<Asset>)> loaded) {
  if (!from) from = bundle(std::string_view(path).substr(0, path.find('/')));
  // Only the costly part is done ahead: whatever the file holds that can be made on another thread.
  std::function<void()> work = [] {};
  const auto ahead = std::make_shared<std::shared_ptr<Asset>>();
  Bundle::Entry* file = from ? from->find(path, kind) : nullptr;
  if (file && file->whole) file = file->whole;
  if (file && !file->asset && file->kind->thread == AssetKind::Thread::any) {
    work = [=, archive = from->archive_] {
      if (archive) *ahead = from->make(*file, archive);
    };
  }
  background_.run(std::move(work), [=, this, &kind, path = std::move(path), loaded = std::move(loaded)] {
    if (*ahead && !file->asset && !from->isReleased()) file->asset = std::move(*ahead);
    loaded(from ? from->load(path, kind) : find(path, kind));
  });
}

AssetLoad<Texture> Assets::loadPicture(const std::string& address) {
  static constexpr std::string_view local = "file://";
  AssetLoad<Texture> load;
  const auto picture = std::make_shared<std::shared_ptr<Texture>>();
  background_.run(
      [picture, address] {
        if (!address.starts_with(local)) throw ArgumentError(address + " is no file of this device");
        *picture = Texture::decode(readFile(address.substr(local.size())));
      },
      [picture, state = load.state_] {
        state->asset = std::move(*picture);
        state->done = true;
      });
  return load;
}

void Assets::step() {
  const bool isWatched = engine_.options().display == EngineOptions::Display::window;
  background_.step(isWatched ? Background::Unfinished::leave : Background::Unfinished::wait);
}

}  // namespace quav
