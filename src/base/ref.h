#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

#include "base/error.h"

namespace quav {

// Says whether one object still lives. Cheap to copy, safe to keep for ever.
class Liveness {
 public:
  Liveness() = default;

  bool isSet() const { return generation_ != 0; }
  bool alive() const { return generation_ != 0 && current().load(std::memory_order_relaxed) == generation_; }

  friend bool operator==(const Liveness&, const Liveness&) = default;
  friend auto operator<=>(const Liveness&, const Liveness&) = default;
  std::size_t hash() const { return (std::size_t{slot_} << 32 | generation_) * 0x9E3779B97F4A7C15u; }

 private:
  friend class Tracked;
  static Liveness begin();
  void end();

  // By slot; a slot is used again under its next generation. In one place for ever, because other threads ask
  // too (an event's owner, say); only the pages in use cost memory.
  static constexpr std::uint32_t slots = 1 << 24;
  static std::uint32_t generations_[slots];
  std::atomic_ref<std::uint32_t> current() const { return std::atomic_ref(generations_[slot_]); }

  std::uint32_t slot_ = 0;
  std::uint32_t generation_ = 0;
};

// The base of everything that a `Ref` may point to. Made and destroyed on the main thread.
class Tracked {
 public:
  Tracked() : liveness_(Liveness::begin()) {}
  Tracked(const Tracked&) : Tracked() {}
  Tracked& operator=(const Tracked&) { return *this; }
  ~Tracked() { endReferences(); }

  const Liveness& liveness() const { return liveness_; }

 protected:
  // From now on every reference reads as none, though the memory may stay for a while.
  void endReferences() { liveness_.end(); }

 private:
  Liveness liveness_;
};

// A reference that does not own. It reads as none once its object is gone, and can still tell "never set"
// (`isSet` is false) from "destroyed" (`isSet` is true, `alive` is false). Using one that is none throws.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) : object_(object), liveness_(object ? object->liveness() : Liveness()) {}
  Ref(T& object) : Ref(&object) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : object_(other.object_), liveness_(other.liveness_) {}

  bool isSet() const { return liveness_.isSet(); }
  bool alive() const { return liveness_.alive(); }
  explicit operator bool() const { return alive(); }

  T* get() const { return alive() ? object_ : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!alive())
      throw NullAccessError(isSet() ? "a destroyed object was used" : "an unset reference was used");
    return *object_;
  }

  // Two references are equal when they were set to the same object, destroyed or not.
  friend bool operator==(const Ref& a, const Ref& b) { return a.liveness_ == b.liveness_; }
  friend auto operator<=>(const Ref& a, const Ref& b) { return a.liveness_ <=> b.liveness_; }
  std::size_t hash() const { return liveness_.hash(); }

 private:
  template <class U>
  friend class Ref;

  T* object_ = nullptr;
  Liveness liveness_;
};

template <class T>
Ref(T*) -> Ref<T>;

}  // namespace quav

template <class T>
struct std::hash<quav::Ref<T>> {
  std::size_t operator()(const quav::Ref<T>& ref) const { return ref.hash(); }
};
