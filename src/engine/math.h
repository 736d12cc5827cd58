#pragma once

#include <algorithm>
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "base/field_traits.h"

namespace quav {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using IVec2 = glm::ivec2;
using Quat = glm::quat;
using Mat4 = glm::mat4;

// Red, green, blue and opacity, 1 being full. Never clamped before it is drawn: greying out subtracts from a
// colour and later adds the same again.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  friend bool operator==(const Color&, const Color&) = default;
  friend Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
  friend Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
  friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
  friend Color operator*(Color c, float f) { return {c.r * f, c.g * f, c.b * f, c.a * f}; }
};

inline Color mix(Color from, Color to, float factor) { return from + (to - from) * factor; }

// x and y are the left and lower edge: y grows upwards on screens, in widgets and in the world.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float right() const { return x + width; }
  float top() const { return y + height; }
  Vec2 center() const { return {x + width / 2, y + height / 2}; }
  bool contains(Vec2 point) const {
    return point.x >= x && point.x < right() && point.y >= y && point.y < top();
  }
  // What both cover; without width or height when they do not meet.
  Rect intersection(const Rect& other) const {
    const float left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::max(std::min(right(), other.right()) - left, 0.0f),
            std::max(std::min(top(), other.top()) - bottom, 0.0f)};
  }
  friend bool operator==(const Rect&, const Rect&) = default;
};

// Where the middle of something of that size goes, as near to `place` as a room allows. What is too large for
// the room begins at its lower left.
inline Vec2 keptWithin(const Rect& room, Vec2 size, Vec2 place) {
  const Vec2 half = size / 2.0f;
  return {std::max(std::min(place.x, room.right() - half.x), room.x + half.x),
          std::max(std::min(place.y, room.top() - half.y), room.y + half.y)};
}

// An upright box.
struct Bounds {
  Vec3 min{0}, max{0};
  Vec3 center() const { return (min + max) * 0.5f; }
  Vec3 size() const { return max - min; }
  // The upright box around this one after it was moved or turned.
  Bounds transformed(const Mat4& matrix) const {
    const Vec3 middle = Vec3(matrix * Vec4(center(), 1)), half = size() * 0.5f;
    const Vec3 reach = glm::abs(Vec3(matrix[0])) * half.x + glm::abs(Vec3(matrix[1])) * half.y +
                       glm::abs(Vec3(matrix[2])) * half.z;
    return {middle - reach, middle + reach};
  }
};

struct Ray {
  Vec3 origin{0};
  Vec3 direction{0, 0, -1};  // of length 1
  Vec3 at(float distance) const { return origin + direction * distance; }
};

// Fixed runs of numbers are written as a list: "position": [0, 12.5, 0]. A colour may leave out its opacity.
template <class T, class Number, int count, int required = count>
struct NumbersTraits {
  static_assert(sizeof(T) == count * sizeof(Number));

  static void read(T& field, const Value& value, FieldContext& context) {
    const List& list = value.list();
    if (list.size() > count || list.size() < required)
      throw RangeError("the list has another number of elements");
    T made{};
    for (std::size_t i = 0; i < list.size(); ++i) {
      FieldTraits<Number>::read(reinterpret_cast<Number*>(&made)[i], list[i], context);
    }
    field = made;
  }
  static Value write(const T& field, FieldContext&) {
    const auto* numbers = reinterpret_cast<const Number*>(&field);
    return List(numbers, numbers + count);
  }
};

template <>
struct FieldTraits<Vec2> : NumbersTraits<Vec2, float, 2> {};
template <>
struct FieldTraits<Vec3> : NumbersTraits<Vec3, float, 3> {};
template <>
struct FieldTraits<Vec4> : NumbersTraits<Vec4, float, 4> {};
template <>
struct FieldTraits<IVec2> : NumbersTraits<IVec2, int, 2> {};
template <>
struct FieldTraits<Rect> : NumbersTraits<Rect, float, 4> {};
template <>
struct FieldTraits<Color> : NumbersTraits<Color, float, 4, 3> {};

}  // namespace quav
