#pragma once

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

#include "base/ref.h"

namespace quav {

// Something that others can hear about. Handlers are called in the order in which they subscribed, over a
// snapshot: while it is raised they may subscribe, unsubscribe or raise it again, which counts from the next
// raise on. Subscribed twice is called twice. A subscription with an owner ends with its owner.
template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  Event() = default;
  Event(const Event&) = delete;  // its subscribers asked to hear this one
  Event& operator=(const Event&) = delete;
  Event(Event&&) = default;
  Event& operator=(Event&&) = default;

  // A method of a tracked object; `unsubscribe` with the same pair takes it out again.
  template <class T, class C, class R>
  void subscribe(T* owner, R (C::*method)(Args...)) {
    add({owner->liveness(), Key(method), [owner, method](Args... args) { (owner->*method)(args...); }});
  }
  // Anything callable, for as long as the owner lives.
  void subscribe(const Tracked* owner, Handler handler) { add({owner->liveness(), {}, std::move(handler)}); }
  // A free function, which nobody owns.
  void subscribe(void (*function)(Args...)) { add({{}, Key(function), function}); }

  // Takes out one equal subscription, the one added last; does nothing when there is none.
  template <class T, class C, class R>
  void unsubscribe(const T* owner, R (C::*method)(Args...)) {
    remove(owner->liveness(), Key(method));
  }
  void unsubscribe(void (*function)(Args...)) { remove({}, Key(function)); }
  void unsubscribeAll(const Tracked* owner) {
    std::erase_if(writable(), [&](const Entry& entry) { return entry.owner == owner->liveness(); });
  }
  void clear() { entries_.reset(); }

  bool hasListeners() const {
    return entries_ && std::ranges::any_of(*entries_, [](const Entry& entry) { return entry.listens(); });
  }

  void operator()(Args... args) const {
    const auto snapshot = entries_;
    if (!snapshot) return;
    for (const Entry& entry : *snapshot) {
      if (entry.listens()) entry.call(args...);
    }
  }

 private:
  // Tells one method or function from another; the standard has no other way to compare erased pointers.
  struct Key {
    Key() = default;
    template <class F>
    explicit Key(F function) : type(&typeid(F)) {
      static_assert(sizeof function <= sizeof bytes);
      std::memcpy(bytes, &function, sizeof function);
    }
    bool operator==(const Key& other) const {
      return type && other.type && *type == *other.type && std::memcmp(bytes, other.bytes, sizeof bytes) == 0;
    }
    const std::type_info* type = nullptr;
    unsigned char bytes[2 * sizeof(void*)] = {};
  };

  struct Entry {
    Liveness owner;
    Key key;
    Handler call;
    bool listens() const { return !owner.isSet() || owner.alive(); }
  };
  using Entries = std::vector<Entry>;

  // The list is copied only when a raise is walking it.
  Entries& writable() {
    if (!entries_) entries_ = std::make_shared<Entries>();
    if (entries_.use_count() > 1) entries_ = std::make_shared<Entries>(*entries_);
    return *entries_;
  }
  void add(Entry entry) {
    Entries& entries = writable();
    // The dead are cleared out when room is needed, so that a long-lived event does not grow for ever.
    if (entries.size() == entries.capacity())
      std::erase_if(entries, [](const Entry& e) { return !e.listens(); });
    entries.push_back(std::move(entry));
  }
  void remove(const Liveness& owner, const Key& key) {
    if (!entries_) return;
    Entries& entries = writable();
    const auto last = std::find_if(entries.rbegin(), entries.rend(), [&](const Entry& entry) {
      return entry.owner == owner && entry.key == key;
    });
    if (last != entries.rend()) entries.erase(std::next(last).base());
  }

  std::shared_ptr<Entries> entries_;
};

}  // namespace quav
