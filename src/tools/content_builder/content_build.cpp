#include "tools/content_builder/content_build.h"

#include <algorithm>
#include <future>
#include <map>

#include "base/containers.h"
#include "base/log.h"
#include "engine/assets/bundle_writer.h"
#include "engine/assets/engine_kinds.h"
#include "engine/assets/files.h"
#include "engine/assets/json_text.h"
#include "engine/assets/manifest.h"
#include "engine/scene/component_types.h"
#include "tools/content_builder/content_folder.h"
#include "tools/content_builder/master_bundle.h"
#include "tools/content_builder/source_error.h"

namespace quav {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view ending = ".bundle";

std::vector<ContentFolder> readFolders(const fs::path& sources) {
  std::vector<fs::path> paths;
  for (const auto& entry : fs::directory_iterator(sources)) {
    const std::string name = entry.path().filename().string();
    if (entry.is_directory()) {
      paths.push_back(entry.path());
    } else if (name != "delivery.json" && !name.starts_with('.') && !name.ends_with('~')) {
      throw SourceError(entry.path(), 1, "only what lies in a folder reaches the game");
    }
  }
  std::ranges::sort(paths);
  return {paths.begin(), paths.end()};
}

void writeText(const fs::path& file, const std::string& text) {
  writeFile(file, std::as_bytes(std::span(text)));
}

// Builds the bundles whose sources, or whose builder, are not those of last time.
bool buildBundles(const std::vector<ContentFolder>& folders, const fs::path& target) {
  const fs::path record = target / "built.json";
  const Table before = fs::exists(record) ? parseJson(readFile(record)).table() : Table();
  const std::string builder = Hash128::of(readFile("/proc/self/exe")).text();

  const ComponentTypes noComponents;
  AssetKinds kinds;
  registerEngineKinds(kinds, noComponents);
  const auto build = [&](const ContentFolder& folder, const fs::path& file) {
    try {
      writeFile(file, folder.build(kinds));
      return true;
    } catch (const std::exception& error) {
      Log::error("{}", error.what());
      return false;
    }
  };

  struct Bundle {
    std::string name, madeFrom;
    std::future<bool> built;
  };
  std::vector<Bundle> bundles;
  for (const ContentFolder& folder : folders) {
    Bundle& bundle = bundles.emplace_back(folder.name(), folder.hash().text() + builder);
    const fs::path file = target / (folder.name() + std::string(ending));
    const Value* known = before.find(folder.name());
    const bool isFresh = known && known->text() == bundle.madeFrom && fs::exists(file);
    if (!isFresh) bundle.built = std::async(std::launch::async, build, std::cref(folder), file);
  }

  Table now;
  for (Bundle& bundle : bundles) {
    if (!bundle.built.valid() || bundle.built.get()) now[bundle.name] = bundle.madeFrom;
  }
  Log::tellWaiting();
  writeText(record, writeJson(now));
  return now.size() == folders.size();
}

// For each folder those whose assets it names, and whatever these need in turn.
std::map<std::string, std::set<std::string>> findDependencies(const std::vector<ContentFolder>& folders) {
  std::map<std::string, std::string> owners;  // the folder of each asset
  for (const ContentFolder& folder : folders) {
    for (const std::string& path : folder.assetPaths()) owners[path] = folder.name();
  }
  std::map<std::string, std::set<std::string>> named;
  for (const ContentFolder& folder : folders) {
    for (const std::string& text : folder.texts()) {
      const auto owner = owners.find(text.substr(0, text.find('|')));
      if (owner != owners.end()) named[folder.name()].insert(owner->second);
    }
  }
  std::map<std::string, std::set<std::string>> all;
  for (const ContentFolder& folder : folders) {
    std::set<std::string>& needed = all[folder.name()];
    std::vector<std::string> open{folder.name()};
    while (!open.empty()) {
      const std::string next = std::move(open.back());
      open.pop_back();
      for (const std::string& other : named[next]) {
        if (other != folder.name() && needed.insert(other).second) open.push_back(other);
      }
    }
  }
  return all;
}

bool writeLists(const std::vector<ContentFolder>& folders, const fs::path& sources, const fs::path& target,
                const std::string& manifestName) {
  const auto dependencies = findDependencies(folders);
  std::vector<Manifest::Entry> entries;
  Table sizes;
  const auto list = [&](const std::string& file, std::span<const std::byte> bytes,
                        std::vector<std::string> needed) {
    entries.push_back({file, Hash128::of(bytes), std::move(needed)});
    Table size;
    size["size"] = static_cast<std::int64_t>(bytes.size());
    sizes[file] = std::move(size);
  };
  MasterBundle master(sources);
  for (const ContentFolder& folder : folders) {
    const std::string file = folder.name() + std::string(ending);
    const std::vector<std::byte> bytes = readFile(target / file);
    std::vector<std::string> needed;
    for (const std::string& other : dependencies.at(folder.name()))
      needed.push_back(other + std::string(ending));
    list(file, bytes, std::move(needed));
    master.add(folder.name(), file, bytes);
  }
  std::set<std::string, std::less<>> names;
  for (const ContentFolder& folder : folders) names.insert(folder.name());
  bool areAllThere = true;
  for (const ContentFolder& folder : folders) areAllThere &= folder.checkReferences(master.lookup(), names);
  if (!areAllThere) return false;
  const std::vector<std::byte> masterBytes = master.write();
  list(std::string(masterBundle), masterBytes, {});
  writeFile(target / masterBundle, masterBytes);

  const std::string manifest = writeJson(Manifest(std::move(entries)).write());
  const auto bytes = std::as_bytes(std::span(manifest));
  BundleWriter bundle(manifestName);
  bundle.add(manifestName + "/manifest", "manifest", {bytes.begin(), bytes.end()});
  writeFile(target / manifestName, bundle.write());
  writeText(target / "bundles.json", writeJson(sizes));
  return true;
}

// Bundles whose folders are gone would still be mounted.
void removeOld(const std::vector<ContentFolder>& folders, const fs::path& target) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::directory_iterator(target)) files.push_back(entry.path());
  for (const fs::path& file : files) {
    const bool isUsed = contains(folders, file.stem().string(), &ContentFolder::name);
    if (file.extension() == ending && !isUsed) fs::remove(file);
  }
}

}  // namespace

bool buildContent(const fs::path& sources, const fs::path& target, const std::string& manifest) {
  fs::create_directories(target);
  try {
    const std::vector<ContentFolder> folders = readFolders(sources);
    removeOld(folders, target);
    return buildBundles(folders, target) && writeLists(folders, sources, target, manifest);
  } catch (const SourceError& error) {
    Log::error("{}", error.what());
    return false;
  }
}

}  // namespace quav
