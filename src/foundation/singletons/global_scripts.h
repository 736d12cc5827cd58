#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/ordered_map.h"
#include "engine/assets/asset.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

// Assets that the scene hands to all code by name.
class GlobalScripts : public SingletonBehaviour<GlobalScripts> {
 public:
  static void describe(TypeBuilder<GlobalScripts>& type) {
    type.base<Component>();
    type.fields<&GlobalScripts::references>();
  }

  // The first that is a T, or none.
  template <class T>
  std::shared_ptr<T> Get() const {
    for (const auto& [name, asset] : references) {
      if (auto found = std::dynamic_pointer_cast<T>(asset)) return found;
    }
    return nullptr;
  }
  // None when it is something else.
  template <class T>
  std::shared_ptr<T> GetAs(std::string_view name) const {
    const auto* asset = references.find(name);
    return asset ? std::dynamic_pointer_cast<T>(*asset) : nullptr;
  }

  OrderedMap<std::string, std::shared_ptr<Asset>> references;
};

}  // namespace quav
