#pragma once

#include <string_view>

#include "engine/scene/component.h"

namespace quav {

// Reaches the described fields and operations of a component by name, for tools that know the names only when
// they run. A name that the component does not have throws NotFoundError; a value that does not fit throws as
// well.
struct Encapsulation {
  static constexpr std::string_view INTERNAL_UNWRAPPER = "INTERNAL_UNWRAPPER";

  // The component class of that full name, "quav::Bouncer", or none.
  static const Type* GetType(std::string_view fullName);
  static bool InheritsFrom(const Type& type, const Type& baseType) { return type.isA(baseType); }

  static Value GetField(const Component& target, std::string_view name);
  static void SetField(Component& target, std::string_view name, const Value& value);
  template <class T>
  static T GetField(const Component& target, std::string_view name) {
    FieldContext plain;
    T value{};
    FieldTraits<T>::read(value, GetField(target, name), plain);
    return value;
  }

  static void CallVoidMethod(Component& target, std::string_view name, const Value& argument = {});
};

}  // namespace quav
