#include "engine/assets/assets.h"

#include <algorithm>
#include <unordered_set>

#include "base/log.h"
#include "engine/assets/crew.h"
#include "engine/assets/engine_kinds.h"
#include "engine/assets/files.h"
#include "engine/assets/manifest.h"
#include "engine/engine.h"
#include "engine/graphics/shaders/shader.h"
#include "engine/graphics/texture.h"

namespace quav {

Assets::Assets(Engine& engine)
    : engine_(engine),
      downloads_(engine.options().data.empty() ? std::filesystem::path()
                                               : engine.options().data / "bundles") {
  const bool isSeen = engine.options().display == EngineOptions::Display::window;
  registerEngineKinds(kinds_, componentTypes_, isSeen ? Unpack::ahead : Unpack::whenNeeded);
}

Assets::~Assets() = default;

// --- bundles

std::vector<std::shared_ptr<Bundle>>& Assets::mounted() {
  if (!std::exchange(isContentMounted_, true) && !engine_.options().content.empty()) {
    mountFolder(engine_.options().content);
  }
  return mounted_;
}

std::shared_ptr<Manifest> Assets::manifestOf(const std::filesystem::path& folder) {
  try {
    const auto file = folder / "Local";
    if (!std::filesystem::exists(file)) return nullptr;
    Bundle bundle(readFile(file), kinds_, *this);
    return bundle.load<Manifest>(bundle.mainPath());
  } catch (...) {
    damagedBundles_.push_back("Local");
    Log::currentException("Local");
    return nullptr;
  }
}

void Assets::mountFolder(const std::filesystem::path& folder) {
  std::vector<std::filesystem::path> files;
  std::error_code failure;
  for (const auto& entry : std::filesystem::directory_iterator(folder, failure)) {
    if (entry.path().extension() == ".bundle") files.push_back(entry.path());
  }
  if (failure) return Log::error("the content folder {} cannot be read", folder.string());
  std::ranges::sort(files);
  const std::shared_ptr<Manifest> manifest = manifestOf(folder);
  std::vector<std::future<std::shared_ptr<Bundle>>> bundles;
  for (const auto& file : files) {
    bundles.push_back(std::async(std::launch::async, [this, &file, &manifest] {
      const Hash128 expected = manifest ? manifest->hash(file.filename().string()) : Hash128();
      if (!expected.isZero() && Hash128::of(readFile(file)) != expected)
        throw FormatError("the file is damaged");
      return std::make_shared<Bundle>(std::make_shared<Archive>(file), kinds_, *this);
    }));
  }
  for (std::size_t i = 0; i < files.size(); ++i) {
    try {
      const std::string name = files[i].filename().string();
      const auto bundle = bundles[i].get();
      mount(bundle);
      if (manifest && !manifest->hash(name).isZero()) packaged_[name] = {manifest->hash(name), bundle};
    } catch (...) {
      damagedBundles_.push_back(files[i].filename().string());
      Log::currentException(damagedBundles_.back());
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

std::shared_ptr<Bundle> Assets::packaged(const std::string& file, Hash128 hash) const {
  const auto found = packaged_.find(file);
  const bool isIt = found != packaged_.end() && found->second.hash == hash;
  return isIt && std::filesystem::exists(engine_.options().content / file) ? found->second.bundle : nullptr;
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
  if (file && !file->asset && !file->ahead.valid() && file->kind->thread == AssetKind::Thread::any) {
    work = [=, archive = from->archive_] {
      if (archive) *ahead = from->make(*file, archive, true);
    };
  }
  background_.run(std::move(work), [=, this, &kind, path = std::move(path), loaded = std::move(loaded)] {
    if (*ahead && !file->asset && !from->isReleased()) file->asset = std::move(*ahead);
    loaded(from ? from->load(path, kind) : find(path, kind));
  });
}

void Assets::prepare(std::vector<std::string> paths) {
  struct Found {
    std::shared_ptr<Bundle> bundle;
    Bundle::Entry* file;
    std::size_t size;
  };
  std::vector<Found> found;
  std::unordered_set<const Bundle::Entry*> known;
  const auto add = [&](std::string_view name) {
    const std::size_t folder = name.find('/');
    const auto from = folder == name.npos ? nullptr : bundle(name.substr(0, folder));
    if (!from) return;
    for (Bundle::Entry* entry : from->named(name)) {
      Bundle::Entry* const file = entry->whole ? entry->whole : entry;
      if (known.insert(file).second) found.push_back({from, file, from->archive_->packedSize(file->file)});
    }
  };
  for (const std::string& path : paths) add(path);
  for (std::size_t i = 0; i < found.size(); ++i) {  // the list grows
    if (!found[i].file->kind->isJson) continue;
    const auto bytes = found[i].bundle->archive_->read(found[i].file->file);
    std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    // Whatever stands between two quotation marks and is a name of content is meant as one.
    for (std::size_t end; (end = text.find('"')) != text.npos; text.remove_prefix(end + 1)) {
      add(text.substr(0, end));
    }
  }

  std::erase_if(found, [](const Found& each) {
    return each.file->kind->thread != AssetKind::Thread::any || each.file->asset || each.file->ahead.valid();
  });
  std::ranges::stable_sort(found, std::ranges::greater(), &Found::size);  // what takes longest begins first
  std::vector<std::function<void()>> tasks;
  for (const auto& [from, file, size] : found) {
    const auto task = std::make_shared<std::packaged_task<std::shared_ptr<Asset>()>>(
        [bundle = from.get(), file, archive = from->archive_] { return bundle->make(*file, archive, true); });
    file->ahead = task->get_future();
    tasks.push_back([task, from] { (*task)(); });  // the bundle lasts until all are done
  }
  crews_.push_back(std::make_unique<Crew>(std::move(tasks)));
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
  std::erase_if(crews_, [](const auto& crew) { return crew->isDone(); });
  const bool isWatched = engine_.options().display == EngineOptions::Display::window;
  background_.step(isWatched ? Background::Unfinished::leave : Background::Unfinished::wait);
}

}  // namespace quav
