#pragma once

#include <memory>
#include <string>

#include "base/error.h"
#include "base/type.h"
#include "base/value.h"

namespace quav {

// A piece of content: a texture, a sprite, a sound, a template. Everybody who uses it shares it; one that
// nobody uses goes with the next `Assets::releaseUnused`. A bundle that is released by force takes its assets
// back early: they stay in memory, but `isReleased` is true and they hold nothing any more.
class Asset {
 public:
  Asset() = default;
  Asset(const Asset&) = delete;
  virtual ~Asset() = default;

  const std::string& name() const { return name_; }
  void setName(std::string name) { name_ = std::move(name); }
  // Where content keeps it: "ui/button", or "ui/icons|star" for a part of a picture. Empty when code made it.
  const std::string& path() const { return path_; }
  // Also names it after the path's last piece.
  void setPath(std::string path) {
    path_ = std::move(path);
    name_ = path_.substr(path_.find_last_of("/|") + 1);
  }

  bool isReleased() const { return released_; }
  void release() {
    if (!released_) releaseContent();
    released_ = true;
  }

 protected:
  virtual void releaseContent() {}

 private:
  std::string name_, path_;
  bool released_ = false;
};

// What the fields of templates and of authored data can name, besides plain data.
class ContentContext : public FieldContext {
 public:
  // The asset of that path; throws when there is none or it is of another kind.
  virtual std::shared_ptr<Asset> asset(const std::string& path, const Type& kind) = 0;
};

// A field that holds an asset is written as its path. An empty path is no asset.
template <class T>
  requires std::is_base_of_v<Asset, T>
struct FieldTraits<std::shared_ptr<T>> {
  static void read(std::shared_ptr<T>& field, const Value& value, FieldContext& context) {
    if (value.isNull() || value.text().empty()) return field.reset();
    auto* content = dynamic_cast<ContentContext*>(&context);
    if (!content) throw ArgumentError("an asset can only be named by content");
    field = std::dynamic_pointer_cast<T>(content->asset(value.text(), typeOf<std::remove_const_t<T>>()));
    if (!field) throw CastError(value.text() + " is no " + typeOf<std::remove_const_t<T>>().name());
  }
  static Value write(const std::shared_ptr<T>& field, FieldContext&) {
    return field ? Value(field->path()) : Value();
  }
};

}  // namespace quav
