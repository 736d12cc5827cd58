#pragma once

#include <algorithm>
#include <vector>

#include "base/log.h"
#include "base/ref.h"
#include "engine/scene/scene_object.h"

namespace quav {

// The components that a subsystem moves once a frame, in the order in which they became active. They join in
// OnActivated and leave in OnDeactivated, also while the list is being walked.
template <class T>
class ActiveList {
 public:
  void add(T& component) { components_.emplace_back(component); }
  void remove(T& component) {
    const auto found = std::ranges::find(components_, Ref<T>(component));
    if (found != components_.end()) *found = {};
  }

  // Whoever joins meanwhile waits for the next walk. An exception ends one call, not the walk.
  template <class Call>
  void each(const Call& call) {
    const std::size_t count = components_.size();
    for (std::size_t i = 0; i < count; ++i) {
      T* component = components_[i].get();
      if (!component) continue;
      try {
        call(*component);
      } catch (...) {
        Log::currentException(component->type().name() + " on " + component->object().name());
      }
    }
    std::erase_if(components_, [](const Ref<T>& component) { return !component; });
  }

 private:
  std::vector<Ref<T>> components_;
};

}  // namespace quav
