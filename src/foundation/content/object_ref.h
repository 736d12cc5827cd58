#pragma once

#include <concepts>
#include <string>
#include <utility>

#include "base/error.h"
#include "base/field_traits.h"

namespace quav {

class Material;
class Sprite;
class Template;
class Texture;

// Names a piece of content that is loaded on demand, by GlobalLookupManager, and not together with whatever
// names it. In content it is the asset's path behind an at sign: "@island/palm", "@ui/icons|star". That path
// is also its GUID, since it is the one name that stays the same in every build.
struct ObjectRefBase {
  std::string guid;

  bool isNull() const { return guid.empty(); }
  bool isNotNull() const { return !isNull(); }
  explicit operator bool() const { return isNotNull(); }
  friend bool operator==(const ObjectRefBase&, const ObjectRefBase&) = default;
};

template <class T>
struct ObjectRef : ObjectRefBase {
  ObjectRef() = default;
  explicit ObjectRef(std::string guid) : ObjectRefBase{std::move(guid)} {}
};
using TemplateRef = ObjectRef<Template>;
using TextureRef = ObjectRef<Texture>;
using MaterialRef = ObjectRef<Material>;

struct SpriteRef : ObjectRef<Sprite> {
  using ObjectRef::ObjectRef;

  // The GUID of the picture and the sprite's name: "ui/icons" and "star" of "ui/icons|star", "ui/leaf" and
  // "leaf" of "ui/leaf", two empty texts of none.
  std::pair<std::string, std::string> splitGuid() const {
    const auto bar = guid.find('|');
    return {guid.substr(0, bar), guid.substr(guid.find_last_of("/|") + 1)};
  }
};

template <std::derived_from<ObjectRefBase> R>
struct FieldTraits<R> {
  static void read(R& field, const Value& value, FieldContext&) {
    const std::string path = value.isNull() ? "" : value.text();
    if (!path.empty() && path[0] != '@') {
      throw FormatError(path + " must start with \"@\", for it is loaded on demand");
    }
    field.guid = path.empty() ? path : path.substr(1);
  }
  static Value write(const R& field, FieldContext&) {
    return field.isNull() ? Value() : Value("@" + field.guid);
  }
};

}  // namespace quav
