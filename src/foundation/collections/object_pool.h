#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "base/log.h"
#include "base/type.h"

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
    if (!object) return Log::error("Object {} has already been relase", typeOf<T>().name());
    if (onRelease_) onRelease_(*object);
    idle_.push_back(std::move(object));
  }

 private:
  std::vector<std::unique_ptr<T>> idle_;
  Callback onGet_, onRelease_;
};

// Empty lists that keep the room of their earlier users, from one pool for everybody.
template <class T>
class ListPool {
 public:
  using Pooled = std::unique_ptr<std::vector<T>>;

  static Pooled Get() { return pool().Get(); }
  static void Release(Pooled list) { pool().Release(std::move(list)); }
  static void ClearList(std::vector<T>& list) { list.clear(); }

 private:
  static ObjectPool<std::vector<T>>& pool() {
    static auto& pool = *new ObjectPool<std::vector<T>>({}, ClearList);
    return pool;
  }
};

}  // namespace quav
