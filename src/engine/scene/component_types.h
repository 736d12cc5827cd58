#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/scene/component.h"

namespace quav {

// The component classes that templates can name. Filled from explicit lists, one line a class:
//
//   void registerUiTypes(ComponentTypes& types) {
//     types.add<Label>();
//     types.add<Button>();
//   }
class ComponentTypes {
 public:
  template <class T>
  void add() {
    const ComponentClass& type = componentClass<T>();
    if (!byName_.emplace(type.type.name(), &type).second) {
      throw ArgumentError("two component classes are named " + type.type.name());
    }
  }

  const ComponentClass* find(std::string_view name) const {
    const auto found = byName_.find(name);
    return found == byName_.end() ? nullptr : found->second;
  }

  auto begin() const { return byName_.begin(); }
  auto end() const { return byName_.end(); }

 private:
  std::map<std::string, const ComponentClass*, std::less<>> byName_;
};

}  // namespace quav
