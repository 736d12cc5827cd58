#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "base/field_traits.h"

namespace quav {

// Every object is on one of these layers, by index (SceneObject::layer).
inline constexpr std::array<std::string_view, 8> layerNames{
    "Default", "UI", "HUD", "Dragging", "GameEntities", "Camera Mesh", "Transition", "Ignore Ray Casts"};

// The index of a layer; throws when there is none of that name.
constexpr int layerNamed(std::string_view name) {
  const auto found = std::ranges::find(layerNames, name);
  if (found == layerNames.end()) throw NotFoundError("no such layer: " + std::string(name));
  return static_cast<int>(found - layerNames.begin());
}

// Some of the layers, for cameras and ray casts. Content writes a list of names.
struct LayerMask {
  std::uint32_t bits = ~0u;  // all

  static constexpr LayerMask of(std::initializer_list<std::string_view> names) {
    LayerMask mask{0};
    for (const std::string_view name : names) mask.bits |= 1u << layerNamed(name);
    return mask;
  }
  constexpr bool has(int layer) const { return layer >= 0 && layer < 32 && (bits >> layer & 1); }
  friend bool operator==(LayerMask, LayerMask) = default;
};

template <>
struct FieldTraits<LayerMask> {
  static void read(LayerMask& field, const Value& value, FieldContext&) {
    LayerMask mask{0};
    for (const Value& name : value.list()) mask.bits |= 1u << layerNamed(name.text());
    field = mask;
  }
  static Value write(LayerMask field, FieldContext&) {
    List names;
    for (std::size_t i = 0; i < layerNames.size(); ++i) {
      if (field.has(static_cast<int>(i))) names.emplace_back(layerNames[i]);
    }
    return names;
  }
};

// What is drawn over what, whatever its distance: later ones cover earlier ones. At most eight.
enum class SortingLayer : std::uint8_t { background, standard, movingObjects, hud, ui };
constexpr auto enumNames(SortingLayer) {
  return std::array{"Background", "Default", "Moving Objects", "HUD", "UI"};
}

}  // namespace quav
