#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/assets/asset.h"
#include "engine/assets/json_text.h"

namespace quav {

// One file of a bundle, for the function that makes an asset of it.
struct AssetSource {
  const std::string& path;  // "ui/button"
  std::span<const std::byte> bytes;
  const Value& settings;  // a table: what content says about the file besides its bytes
  // Of a part, such as a sprite: the asset that it is cut from.
  const std::shared_ptr<Asset>& whole;
  // Where it finds other assets. Only for kinds that are made on the main thread.
  ContentContext& content;
  // On another thread, before anybody waits for it.
  bool isAhead = false;
};

// How files of one kind become assets.
struct AssetKind {
  // Gives none, or throws, when the bytes are bad.
  using Decode = std::function<std::shared_ptr<Asset>(const AssetSource&)>;
  enum class Thread { any, main };

  std::string name;  // "sound"
  const Type& type;
  Decode decode;
  Thread thread;
  bool isJson = false;
};

// The kinds of assets that bundles can hold. Filled from explicit lists, one line a kind. A source file
// "island/tree.KIND.json" is of that kind; docs/content.md lists the others.
class AssetKinds {
 public:
  template <class T>
  void add(std::string name, AssetKind::Decode decode, AssetKind::Thread thread = AssetKind::Thread::any,
           bool isJson = false) {
    if (!byName_.try_emplace(name, AssetKind{name, typeOf<T>(), std::move(decode), thread, isJson}).second) {
      throw ArgumentError("two kinds of assets are named " + name);
    }
  }
  // A kind whose files are JSON.
  template <class T>
  void addJson(std::string name, std::function<std::shared_ptr<T>(const Value&, const AssetSource&)> read,
               AssetKind::Thread thread = AssetKind::Thread::any);

  // A kind whose files hold the described fields of a class; these can name other assets.
  template <class T>
  void addDescribed(std::string name) {
    const auto read = [](const Value& data, const AssetSource& source) {
      auto asset = std::make_shared<T>();
      FieldTraits<T>::read(*asset, data, source.content);
      return asset;
    };
    addJson<T>(std::move(name), read, AssetKind::Thread::main);
  }

  const AssetKind* find(std::string_view name) const {
    const auto found = byName_.find(name);
    return found == byName_.end() ? nullptr : &found->second;
  }

 private:
  std::map<std::string, AssetKind, std::less<>> byName_;
};

template <class T>
void AssetKinds::addJson(std::string name,
                         std::function<std::shared_ptr<T>(const Value&, const AssetSource&)> read,
                         AssetKind::Thread thread) {
  add<T>(
      std::move(name),
      [read = std::move(read)](const AssetSource& source) { return read(parseJson(source.bytes), source); },
      thread, true);
}

}  // namespace quav
