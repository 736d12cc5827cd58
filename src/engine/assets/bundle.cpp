#include "engine/assets/bundle.h"

#include "base/log.h"
#include "engine/assets/json_text.h"

namespace quav {
namespace {

bool fits(const AssetKind& kind, const Type& asked) {
  return kind.type.isA(asked) || &asked == &typeOf<Asset>();
}

const Value* member(const Value& data, std::string_view name) { return data.table().find(name); }

const Value& required(const Value& data, std::string_view name) {
  if (const Value* found = member(data, name)) return *found;
  throw FormatError(fmt::format("the index lacks \"{}\"", name));
}

}  // namespace

Bundle::Bundle(std::shared_ptr<Archive> archive, const AssetKinds& kinds, ContentContext& content)
    : archive_(std::move(archive)), content_(content) {
  const Value index = parseJson(archive_->read("index.json"));
  try {
    name_ = required(index, "name").text();
    for (const Value& data : required(index, "assets").list()) add(data, kinds, nullptr);
    if (const Value* main = member(index, "main"))
      main_ = main->text();
    else if (const List& assets = required(index, "assets").list(); !assets.empty())
      main_ = required(assets[0], "path").text();
  } catch (const CastError& error) {
    throw FormatError(fmt::format("the index is malformed: {}", error.what()));
  }
}

Bundle::Bundle(Bundle& other)
    : name_(other.name_), main_(other.main_), archive_(other.archive_), content_(other.content_) {
  std::unordered_map<const Entry*, Entry*> copies;
  for (const bool parts : {false, true}) {  // which need what they are cut from
    for (const auto& [path, entry] : other.entries_) {
      if ((entry->whole != nullptr) != parts) continue;
      Entry* const whole = parts ? copies.at(entry->whole) : nullptr;
      auto copy = std::make_unique<Entry>(Entry{entry->path, entry->kind, entry->file, entry->settings, whole,
                                                std::move(entry->asset), false, std::move(entry->ahead)});
      Entry& added = *(copies[entry.get()] = copy.get());
      entries_.emplace(added.path, std::move(copy));
    }
  }
}

void Bundle::add(const Value& data, const AssetKinds& kinds, Entry* whole) {
  const std::string& path = required(data, "path").text();
  const std::string& kindName = whole ? "sprite" : required(data, "kind").text();
  // Outside its own folder it could pass for an asset of another bundle.
  if (!path.starts_with(name_ + "/")) throw FormatError(path + " is outside the bundle " + name_);
  const AssetKind* kind = kinds.find(kindName);
  if (!kind) return Log::warning("{}: {} is of the unknown kind {}", name_, path, kindName);

  const auto [first, last] = entries_.equal_range(path);
  for (auto other = first; other != last; ++other) {
    if (other->second->kind == kind) throw FormatError(path + " is there twice");
  }
  const Value* settings = member(data, "settings");
  auto entry = std::make_unique<Entry>(Entry{path, kind, whole ? "" : required(data, "file").text(),
                                             settings ? *settings : Value(Table()), whole, nullptr});
  Entry& added = *entry;
  entries_.emplace(added.path, std::move(entry));
  if (const Value* parts = member(data, "sprites"); parts && !whole) {
    for (const Value& part : parts->list()) add(part, kinds, &added);
  }
}

std::vector<std::string> Bundle::paths() const {
  std::vector<std::string> paths;
  for (const auto& [path, entry] : entries_) {
    if (paths.empty() || paths.back() != path) paths.emplace_back(path);
  }
  return paths;
}

Bundle::Entry* Bundle::find(std::string_view path, const Type& kind) const {
  const auto [first, last] = entries_.equal_range(path);
  for (auto entry = first; entry != last; ++entry) {
    if (fits(*entry->second->kind, kind)) return entry->second.get();
  }
  return nullptr;
}

std::shared_ptr<Asset> Bundle::load(std::string_view path, const Type& kind) {
  Entry* entry = find(path, kind);
  if (entry) return load(*entry);
  Log::warning("{} has no {} {}", name_, kind.name(), path);
  return nullptr;
}

std::vector<std::shared_ptr<Asset>> Bundle::loadAll(std::string_view path, const Type& kind) {
  std::vector<std::shared_ptr<Asset>> all;
  for (Entry* entry : named(path)) {
    if (!fits(*entry->kind, kind)) continue;
    if (auto asset = load(*entry)) all.push_back(std::move(asset));
  }
  return all;
}

std::vector<Bundle::Entry*> Bundle::named(std::string_view path) const {
  std::vector<Entry*> all;
  const std::string parts = std::string(path) + "|";
  for (auto at = entries_.lower_bound(path); at != entries_.end() && at->first == path; ++at)
    all.push_back(at->second.get());
  for (auto at = entries_.lower_bound(parts); at != entries_.end() && at->first.starts_with(parts); ++at)
    all.push_back(at->second.get());
  return all;
}

std::shared_ptr<Asset> Bundle::load(Entry& entry) {
  if (entry.asset || !archive_) return entry.asset;
  if (entry.ahead.valid()) return entry.asset = entry.ahead.get();
  if (entry.isOpening) {
    Log::error("{}: {} needs itself", name_, entry.path);
    return nullptr;
  }
  entry.isOpening = true;
  if (!entry.whole || load(*entry.whole)) entry.asset = make(entry, archive_, false);
  entry.isOpening = false;
  return entry.asset;
}

std::shared_ptr<Asset> Bundle::make(const Entry& entry, const std::shared_ptr<Archive>& archive,
                                    bool isAhead) {
  static const std::shared_ptr<Asset> none;
  std::shared_ptr<Asset> asset;
  try {
    const std::vector<std::byte> bytes = entry.whole ? std::vector<std::byte>() : archive->read(entry.file);
    asset = entry.kind->decode(
        {entry.path, bytes, entry.settings, entry.whole ? entry.whole->asset : none, *this, isAhead});
    if (asset) asset->setPath(entry.path);
    if (!asset) Log::error("{}: the {} {} cannot be used", name_, entry.kind->name, entry.path);
  } catch (...) {
    Log::currentException(fmt::format("{}: the {} {} cannot be used", name_, entry.kind->name, entry.path));
  }
  return asset;
}

std::shared_ptr<Asset> Bundle::asset(const std::string& path, const Type& kind) {
  Entry* own = find(path, kind);
  if (!own) return content_.asset(path, kind);
  if (auto asset = load(*own)) return asset;
  throw FormatError(path + " cannot be used");
}

void Bundle::release(Objects objects) {
  archive_.reset();
  for (const auto& [path, entry] : entries_) {
    const auto asset = std::move(entry->asset);
    if (asset && objects == Objects::release) asset->release();
  }
}

void Bundle::releaseUnused() {
  // Parts hold on to what they are cut from, so they go first.
  for (const bool parts : {true, false}) {
    for (const auto& [path, entry] : entries_) {
      if ((entry->whole != nullptr) == parts && entry->asset.use_count() == 1) entry->asset.reset();
    }
  }
}

}  // namespace quav
