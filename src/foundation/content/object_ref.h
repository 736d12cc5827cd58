#pragma once

#include <concepts>
#include <string>
#include <string_view>
#include <utility>

#include "base/error.h"
#include "base/field_traits.h"

namespace quav {

class AnimatorController;
class Asset;
class Material;
class Sprite;
class Template;
class Texture;

// Names a piece of content that is loaded on demand, by GlobalLookupManager, and not together with whatever names it.
// In content it is the asset's path behind an at sign: "@island/palm". That path is also its GUID, since it is the one
// name that stays the same in every build.
struct ObjectRefBase {
  std::string guid;

  bool isNull() const { return guid.empty(); }
  bool isNotNull() const { return !isNull(); }
  explicit operator bool() const { return isNotNull(); }
  friend bool operator==(const ObjectRefBase&, const ObjectRefBase&) = default;

  std::string path() const { return guid; }
  void setPath(std::string path) { guid = std::move(path); }
};

template <class T>
struct ObjectRef : ObjectRefBase {
  ObjectRef() = default;
  explicit ObjectRef(std::string guid) : ObjectRefBase{std::move(guid)} {}
  friend bool operator==(const ObjectRef&, const ObjectRef&) = default;
};

// One object of an asset that has several; its main one without a name. In content: "@ui/icons|star".
template <class T>
struct AssetRef : ObjectRef<T> {
  AssetRef() = default;
  explicit AssetRef(std::string guid, std::string name = "") : ObjectRef<T>(std::move(guid)), name(std::move(name)) {}
  friend bool operator==(const AssetRef&, const AssetRef&) = default;

  std::string path() const { return name.empty() ? this->guid : this->guid + "|" + name; }
  void setPath(const std::string& path) {
    const auto bar = path.find('|');
    this->guid = path.substr(0, bar);
    name = bar == path.npos ? "" : path.substr(bar + 1);
  }

  std::string name;
};

// Its GUID is that of the picture, and the sprite's name behind a bar when the picture has several.
struct SpriteRef : ObjectRef<Sprite> {
  using ObjectRef::ObjectRef;

  // "ui/icons" and "star" of "ui/icons|star"; "ui/leaf" and "leaf" of "ui/leaf"; two empty texts of none.
  std::pair<std::string, std::string> splitGuid() const {
    const auto bar = guid.find('|');
    const std::string picture = guid.substr(0, bar);
    if (bar == guid.npos) return {picture, picture.substr(picture.rfind('/') + 1)};
    return {picture, guid.substr(bar + 1, guid.find('|', bar + 1) - bar - 1)};
  }
};

struct TemplateRef : ObjectRef<Template> { using ObjectRef::ObjectRef; };
struct MaterialRef : ObjectRef<Material> { using ObjectRef::ObjectRef; };
struct SceneRef : ObjectRef<Asset> { using ObjectRef::ObjectRef; };
struct TextureRef : AssetRef<Texture> { using AssetRef::AssetRef; };
struct AnimationClipRef : AssetRef<AnimatorController> { using AssetRef::AssetRef; };

template <std::derived_from<ObjectRefBase> R>
struct FieldTraits<R> {
  static void read(R& field, const Value& value, FieldContext&) {
    const std::string path = value.isNull() ? "" : value.text();
    if (!path.empty() && path[0] != '@') throw FormatError(path + " must start with \"@\", for it is loaded on demand");
    field.setPath(path.empty() ? path : path.substr(1));
  }
  static Value write(const R& field, FieldContext&) { return field.isNull() ? Value() : Value("@" + field.path()); }
};

}  // namespace quav
