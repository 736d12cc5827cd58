#pragma once

#include <future>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/archive.h"
#include "engine/assets/asset_kinds.h"

namespace quav {

// One folder of content as one file: a zip file with an index of the assets in it. An asset is made when it
// is first asked for, and shared from then on.
//
// Assets are named by path without the file's ending, "ui/button"; the kind that is asked for tells the
// picture from the sound or the template of that name. A part of a picture follows a bar: "ui/icons|star".
class Bundle final : private ContentContext {
 public:
  enum class Objects { keep, release };

  // Throws FormatError when it is no sound bundle. `content` is where its assets find those of other bundles.
  // Bundles can be made on any thread; all the rest is for the main thread.
  Bundle(std::shared_ptr<Archive> archive, const AssetKinds& kinds, ContentContext& content);
  Bundle(std::vector<std::byte> bytes, const AssetKinds& kinds, ContentContext& content)
      : Bundle(std::make_shared<Archive>(std::move(bytes)), kinds, content) {}
  Bundle(const Bundle&) = delete;
  // The same bundle once more, with its own life. What the other one has made so far goes over to it.
  explicit Bundle(Bundle& other);

  const std::string& name() const { return name_; }  // the folder's: "ui"
  std::vector<std::string> paths() const;
  bool contains(std::string_view path) const { return entries_.contains(path); }
  bool contains(std::string_view path, const Type& kind) const { return find(path, kind) != nullptr; }

  // None, and a line in the log, when there is no such asset of that kind or it is damaged. `Assets::load`
  // does the same without holding up the frame.
  template <class T>
  std::shared_ptr<T> load(std::string_view path) {
    return std::dynamic_pointer_cast<T>(load(path, typeOf<T>()));
  }
  std::shared_ptr<Asset> load(std::string_view path, const Type& kind);
  // The asset of that path and all its parts, as far as they are of the kind.
  template <class T>
  std::vector<std::shared_ptr<T>> loadAll(std::string_view path);
  std::vector<std::shared_ptr<Asset>> loadAll(std::string_view path, const Type& kind);
  // Each asset that is in memory.
  template <class Visit>
  void visitLoaded(const Visit& visit) const {
    for (const auto& [path, entry] : entries_) {
      if (entry->asset) visit(entry->asset);
    }
  }
  // The path of the asset that the bundle is about, or of its first.
  const std::string& mainPath() const { return main_; }

  // Ends the bundle. What was loaded stays with those who use it, or is released under their hands.
  void release(Objects objects);
  bool isReleased() const { return !archive_; }
  // Lets go of all that nobody else uses.
  void releaseUnused();

 private:
  friend class Assets;

  struct Entry {
    const std::string path;
    const AssetKind* kind;
    std::string file;  // in the archive; empty for a part
    Value settings;
    Entry* whole = nullptr;  // what a part is cut from
    std::shared_ptr<Asset> asset;
    bool isOpening = false;
    std::future<std::shared_ptr<Asset>> ahead{};  // while another thread makes it, or has made it
  };

  void add(const Value& data, const AssetKinds& kinds, Entry* whole);
  Entry* find(std::string_view path, const Type& kind) const;
  std::vector<Entry*> named(std::string_view path) const;  // all of that path, and all its parts
  std::shared_ptr<Asset> load(Entry& entry);
  // Makes the asset anew. Safe on any thread if its kind is.
  std::shared_ptr<Asset> make(const Entry& entry, const std::shared_ptr<Archive>& archive, bool isAhead);
  std::shared_ptr<Asset> asset(const std::string& path, const Type& kind) override;

  std::string name_, main_;
  std::shared_ptr<Archive> archive_;
  std::multimap<std::string_view, std::unique_ptr<Entry>> entries_;  // by path
  ContentContext& content_;
};

template <class T>
std::vector<std::shared_ptr<T>> Bundle::loadAll(std::string_view path) {
  std::vector<std::shared_ptr<T>> all;
  for (const auto& asset : loadAll(path, typeOf<T>())) {
    if (auto fitting = std::dynamic_pointer_cast<T>(asset)) all.push_back(std::move(fitting));
  }
  return all;
}

}  // namespace quav
