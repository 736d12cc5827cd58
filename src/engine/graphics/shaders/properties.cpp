#include "engine/graphics/shaders/properties.h"

#include <algorithm>

namespace quav {

Property Property::read(const Value& value, FieldContext& context) {
  if (value.isNumber()) return static_cast<float>(value.number());
  if (value.isList()) {
    Color color;
    FieldTraits<Color>::read(color, value, context);
    return color;
  }
  std::shared_ptr<Texture> texture;
  FieldTraits<std::shared_ptr<Texture>>::read(texture, value, context);
  return texture;
}

void PropertyBlock::set(std::string_view name, Property value) {
  const auto found = std::ranges::find(values_, name, &std::pair<std::string, Property>::first);
  if (found != values_.end()) {
    found->second = std::move(value);
  } else {
    values_.emplace_back(name, std::move(value));
  }
}

const Property* PropertyBlock::find(std::string_view name) const {
  const auto found = std::ranges::find(values_, name, &std::pair<std::string, Property>::first);
  return found == values_.end() ? nullptr : &found->second;
}

void PropertyBlock::remove(std::string_view name) {
  std::erase_if(values_, [&](const auto& value) { return value.first == name; });
}

}  // namespace quav
