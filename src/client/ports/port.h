#pragma once

#include <memory>

namespace quav {

// Something outside the rules that they use where it is there: a picture, a shop, a sign-in. A port is a
// class whose operations do nothing. Whoever has the real thing derives from it and installs that, for as
// long as the program runs; a game reset changes nothing here.
template <class T>
class Port {
 public:
  static T& current() { return *installed(); }
  static void install(std::shared_ptr<T> port) {  // none for the quiet one
    installed() = port ? std::move(port) : std::make_shared<T>();
  }
  virtual ~Port() = default;

 private:
  static std::shared_ptr<T>& installed() {
    static auto& port = *new std::shared_ptr<T>(std::make_shared<T>());
    return port;
  }
};

}  // namespace quav
