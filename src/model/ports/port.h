#pragma once

#include <memory>

#include "foundation/singletons/per_engine.h"

namespace quav {

// Something outside the rules that they use where it is there: a picture, a shop, a sign-in. A port is a
// class whose operations do nothing. Whoever has the real thing derives from it and installs that, for as
// long as the engine runs; a game reset changes nothing here.
template <class T>
class Port {
 public:
  static T& current() { return *installed()->port; }
  static void install(std::shared_ptr<T> port) {  // none for the quiet one
    installed()->port = port ? std::move(port) : std::make_shared<T>();
  }
  // One that lives elsewhere, and goes before it ends.
  static void install(T& port) { installed()->port = std::shared_ptr<T>(std::shared_ptr<void>(), &port); }
  static void uninstall(const T& port) {
    if (&current() == &port) install(nullptr);
  }
  virtual ~Port() = default;

 private:
  struct Installed {
    std::shared_ptr<T> port = std::make_shared<T>();
  };
  static PerEngine<Installed>& installed() {
    static auto& installed = *new PerEngine<Installed>;
    return installed;
  }
};

}  // namespace quav
