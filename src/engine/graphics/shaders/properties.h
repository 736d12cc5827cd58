#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/graphics/texture.h"

namespace quav {

// What a shader can be given under a name: "_Color", "_MainTex".
class Property {
 public:
  Property(float number) : value_(number) {}
  Property(Vec4 vector) : value_(vector) {}
  Property(Color color) : value_(Vec4(color.r, color.g, color.b, color.a)) {}
  Property(const Mat4& matrix) : value_(matrix) {}
  template <std::derived_from<Texture> T>
  Property(std::shared_ptr<T> texture) : value_(std::move(texture)) {}

  // From content: a number, a list of three or four numbers, or the path of a texture.
  static Property read(const Value& value, FieldContext& context);

  // A colour can also be read as a vector. What is asked for as something else reads as 0 or none.
  template <class T>
  T as() const {
    if constexpr (std::is_same_v<T, Color>) {
      const Vec4 vector = as<Vec4>();
      return {vector.x, vector.y, vector.z, vector.w};
    } else {
      const T* value = std::get_if<T>(&value_);
      return value ? *value : T{};
    }
  }
  const auto& value() const { return value_; }
  friend bool operator==(const Property&, const Property&) = default;

 private:
  std::variant<float, Vec4, Mat4, std::shared_ptr<Texture>> value_;
};

// Properties by name. A renderer's own block wins over its materials.
class PropertyBlock {
 public:
  PropertyBlock() = default;
  PropertyBlock(std::initializer_list<std::pair<std::string, Property>> values) : values_(values) {}

  void set(std::string_view name, Property value);
  const Property* find(std::string_view name) const;
  template <class T>
  T get(std::string_view name) const {  // 0 or none when unset
    const Property* found = find(name);
    return found ? found->as<T>() : T{};
  }
  void remove(std::string_view name);
  void clear() { values_.clear(); }
  bool empty() const { return values_.empty(); }

  friend bool operator==(const PropertyBlock&, const PropertyBlock&) = default;

 private:
  std::vector<std::pair<std::string, Property>> values_;
};

}  // namespace quav
