#pragma once

#include <memory>

#include "engine/engine.h"

namespace quav {

// What a class shares among all who use it, made afresh for every engine: a test starts with nothing that the
// one before it left behind. Keep it as a static reference to an object that is never destroyed, because
// others may use it while the program ends.
template <class T>
class PerEngine {
 public:
  T& operator*() {
    const Ref<Engine> current = Engine::exists() ? &Engine::current() : nullptr;
    if (!value_ || engine_ != current) {
      engine_ = current;
      value_ = std::make_unique<T>();
    }
    return *value_;
  }
  T* operator->() { return &**this; }

 private:
  Ref<Engine> engine_;
  std::unique_ptr<T> value_;
};

}  // namespace quav
