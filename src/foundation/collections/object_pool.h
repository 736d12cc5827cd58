#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace quav {

// Objects to be used again, the one released last first. It makes more when it has none.
template <class T>
class ObjectPool {
 public:
  using Callback = std::function<void(T&)>;

  explicit ObjectPool(Callback onObjectGet = {}, Callback onObjectRelease = {})
      : onGet_(std::move(onObjectGet)), onRelease_(std::move(onObjectRelease)) {}

  std::unique_ptr<T> Get() {
    std::unique_ptr<T> object;
    if (idle_.empty()) {
      object = std::make_unique<T>();
    } else {
      object = std::move(idle_.back());
      idle_.pop_back();
    }
    if (onGet_) onGet_(*object);
    return object;
  }
  void Release(std::unique_ptr<T> object) {
    if (onRelease_) onRelease_(*object);
    idle_.push_back(std::move(object));
  }

 private:
  std::vector<std::unique_ptr<T>> idle_;
  Callback onGet_, onRelease_;
};

}  // namespace quav
