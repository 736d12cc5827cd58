#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "base/event.h"
#include "base/type.h"

namespace quav {

// An object as what it really is. None stands for the static members of a class.
class Target {
 public:
  Target() = default;
  Target(std::nullptr_t) {}
  template <class T>
    requires(std::is_class_v<T> && !std::is_const_v<T> && !std::same_as<T, Target>)
  Target(T& object) : object_(&object) {
    if constexpr (requires {
                    { object.type() } -> std::same_as<const Type&>;
                  }) {
      type_ = &object.type();
    } else {
      type_ = &typeOf<T>();
    }
  }

  const Type* type() const { return type_; }  // none without an object
  // Its address as one of that class or interface; none when it is no such thing.
  void* as(const Type& wanted) const;

 private:
  void* object_ = nullptr;
  const Type* type_ = nullptr;
};

namespace detail {

// What has virtual functions is an object and goes by reference. All else is a value and is copied.
template <class T>
constexpr bool isObject = std::is_polymorphic_v<std::remove_pointer_t<std::remove_cvref_t<T>>>;

// Whether plain data can hold it.
template <class T>
constexpr bool isData = requires(T& field, const Value& value, FieldContext& context) {
  FieldTraits<T>::read(field, value, context);
};
template <class T>
  requires std::is_enum_v<T>
constexpr bool isData<T> = requires { enumNames(T{}); };
template <class T>
constexpr bool isData<std::vector<T>> = isData<T>;
template <class T>
constexpr bool isData<std::optional<T>> = isData<T>;

FieldContext& contentContext();

}  // namespace detail

// The type of what is declared as T: an object's class, also behind a pointer or reference.
template <class T>
const Type& declaredType() {
  using Plain = std::remove_cvref_t<T>;
  if constexpr (std::is_same_v<Plain, const char*>) {
    return typeOf<std::string>();
  } else if constexpr (detail::isObject<T>) {
    return typeOf<std::remove_cv_t<std::remove_pointer_t<Plain>>>();
  } else {
    return typeOf<Plain>();
  }
}

// A value of any type, or none.
class Untyped {
 public:
  Untyped() = default;
  Untyped(std::nullptr_t) {}
  template <class T>
    requires(!std::is_same_v<std::remove_cvref_t<T>, Untyped>)
  Untyped(T&& value) {
    using Plain = std::decay_t<T>;
    if constexpr (std::is_same_v<Plain, const char*>) {
      *this = Untyped(std::string(value));
    } else if constexpr (detail::isObject<Plain> && std::is_pointer_v<Plain>) {
      if (value) value_ = Target(*value);
    } else if constexpr (detail::isObject<Plain>) {
      value_ = Target(value);
    } else {
      value_ = Plain(std::forward<T>(value));
      if constexpr (detail::isData<Plain>) {
        write_ = [](const std::any& held) {
          return Value(FieldTraits<Plain>::write(*std::any_cast<Plain>(&held), detail::contentContext()));
        };
      }
    }
  }

  bool isNone() const { return !value_.has_value(); }
  // Both throw CastError when it is something else. Plain data becomes what it can be read as.
  template <class T>
  T as() const;
  Value data() const;

 private:
  std::any value_;
  Value (*write_)(const std::any&) = nullptr;
};

template <class T>
T Untyped::as() const {
  using Plain = std::remove_cvref_t<T>;
  if constexpr (std::is_void_v<T>) {
    return;
  } else if constexpr (std::is_same_v<Plain, Untyped>) {
    return *this;
  } else if constexpr (std::is_same_v<Plain, Value>) {
    return data();
  } else if constexpr (detail::isObject<T>) {
    using Class = std::remove_cv_t<std::remove_pointer_t<Plain>>;
    const auto* target = std::any_cast<Target>(&value_);
    auto* found = target ? static_cast<Class*>(target->as(typeOf<Class>())) : nullptr;
    if (!found && !(std::is_pointer_v<Plain> && isNone()))
      throw CastError("the value is no " + typeOf<Class>().name());
    if constexpr (std::is_pointer_v<Plain>) {
      return found;
    } else {
      return *found;
    }
  } else {
    if (const auto* same = std::any_cast<Plain>(&value_)) return *same;
    if constexpr (detail::isData<Plain>) {
      if (const auto* plain = std::any_cast<Value>(&value_)) {
        Plain read{};
        FieldTraits<Plain>::read(read, *plain, detail::contentContext());
        return read;
      }
    }
    throw CastError("the value is no " + typeOf<Plain>().name());
  }
}

// --- what a class has

enum class Visibility : std::uint8_t { Public, Protected, Private };

struct MemberInfo {
  std::string name;
  Visibility visibility;
  bool isStatic;
  const Type* owner;  // the class that declares it
};
struct FieldInfo : MemberInfo {  // or a property
  std::function<Untyped(void* object)> get;
  std::function<void(void* object, const Untyped&)> set;  // none when it can only be read
};
struct MethodInfo : MemberInfo {
  using Call = std::function<Untyped(void* object, std::span<const Untyped>)>;
  const Type* returnType;
  std::vector<const Type*> parameters;
  Call call;
};
struct EventInfo : MemberInfo {
  std::function<std::any(void* object)> get;  // an `Event<...>*`
};

// Stands for a class template as such, as `typeOf<GenericDefinition<std::vector>>()`.
template <template <class...> class Generic>
struct GenericDefinition {};

struct Members {
  struct Interface {
    const Type* type;
    void* (*cast)(void* object);
  };
  std::deque<FieldInfo> fields, properties;
  std::deque<MethodInfo> methods;
  std::deque<EventInfo> events;
  std::vector<Interface> interfaces;
  const Type* genericDefinition = nullptr;  // of an instance of a class template
  bool isRegistered = false;

  // Those of this class alone. What it describes for content is there by itself.
  static Members& of(const Type& type);
};

namespace detail {
template <class T>
struct DefinitionOf {
  static const Type* get() { return nullptr; }
};
template <template <class...> class Generic, class... A>
struct DefinitionOf<Generic<A...>> {
  static const Type* get() { return &typeOf<GenericDefinition<Generic>>(); }
};
}  // namespace detail

// Adds what templates have no use for: static and hidden members, methods with results or several arguments,
// events, interfaces.
//
//   static void reflect(MemberBuilder<Bell>& members) {
//     members.implements<Audible>();
//     members.field("weight", &Bell::weight_, Visibility::Private);
//     members.method("Ring", &Bell::ring);
//   }
template <class T>
class MemberBuilder {
 public:
  explicit MemberBuilder(Members& members) : members_(members) {
    members.genericDefinition = detail::DefinitionOf<T>::get();
  }

  template <class Interface>
  void implements() {
    static_assert(std::is_base_of_v<Interface, T>);
    members_.interfaces.push_back({&typeOf<Interface>(), [](void* object) -> void* {
                                     return static_cast<Interface*>(static_cast<T*>(object));
                                   }});
  }

  // Static members are given by their address.
  template <class C, class M>
    requires(!std::is_function_v<M>)
  void field(std::string name, M C::* member, Visibility visibility = Visibility::Public) {
    addField(std::move(name), visibility, false,
             [member](void* object) -> M& { return static_cast<T*>(object)->*member; });
  }
  template <class M>
    requires(!std::is_function_v<M>)
  void field(std::string name, M* variable, Visibility visibility = Visibility::Public) {
    addField(std::move(name), visibility, true, [variable](void*) -> M& { return *variable; });
  }

  template <class Getter, class Setter = std::nullptr_t>
  void property(std::string name, Getter getter, Setter setter = nullptr,
                Visibility visibility = Visibility::Public) {
    MethodInfo read = methodOf(getter);
    FieldInfo made{{std::move(name), visibility, read.isStatic, &typeOf<T>()},
                   [call = std::move(read.call)](void* object) { return call(object, {}); },
                   {}};
    if constexpr (!std::is_null_pointer_v<Setter>) {
      made.set = [call = methodOf(setter).call](void* object, const Untyped& value) {
        call(object, {&value, 1});
      };
    }
    members_.properties.push_back(std::move(made));
  }

  template <class Method>
  void method(std::string name, Method method, Visibility visibility = Visibility::Public) {
    MethodInfo made = methodOf(method);
    made.name = std::move(name);
    made.visibility = visibility;
    members_.methods.push_back(std::move(made));
  }

  template <class C, class... A>
  void event(std::string name, Event<A...> C::* event, Visibility visibility = Visibility::Public) {
    members_.events.push_back({{std::move(name), visibility, false, &typeOf<T>()},
                               [event](void* object) { return &(static_cast<T*>(object)->*event); }});
  }
  template <class... A>
  void event(std::string name, Event<A...>* event, Visibility visibility = Visibility::Public) {
    members_.events.push_back(
        {{std::move(name), visibility, true, &typeOf<T>()}, [event](void*) { return event; }});
  }

 private:
  template <class Find>
  void addField(std::string name, Visibility visibility, bool isStatic, Find find) {
    using M = std::remove_reference_t<decltype(find(nullptr))>;
    members_.fields.push_back({{std::move(name), visibility, isStatic, &typeOf<T>()},
                               [find](void* object) -> Untyped { return find(object); },
                               [find](void* object, const Untyped& value) { find(object) = value.as<M>(); }});
  }

  template <class C, class R, class... A>
  static MethodInfo methodOf(R (C::*method)(A...)) {
    return made<R, A...>(false, [method](void* object, auto&&... with) -> R {
      return (static_cast<T*>(object)->*method)(std::forward<decltype(with)>(with)...);
    });
  }
  template <class C, class R, class... A>
  static MethodInfo methodOf(R (C::*method)(A...) const) {
    return made<R, A...>(false, [method](void* object, auto&&... with) -> R {
      return (static_cast<const T*>(object)->*method)(std::forward<decltype(with)>(with)...);
    });
  }
  template <class R, class... A>
  static MethodInfo methodOf(R (*function)(A...)) {
    return made<R, A...>(true, [function](void*, auto&&... with) -> R {
      return function(std::forward<decltype(with)>(with)...);
    });
  }
  template <class R, class... A, class Call>
  static MethodInfo made(bool isStatic, Call call) {
    return {{{}, Visibility::Public, isStatic, &typeOf<T>()},
            &declaredType<R>(),
            {&declaredType<A>()...},
            [call](void* object, std::span<const Untyped> with) -> Untyped {
              return [&]<std::size_t... i>(std::index_sequence<i...>) -> Untyped {
                if constexpr (std::is_void_v<R>) {
                  call(object, with[i].template as<Passed<A>>()...);
                  return {};
                } else {
                  return call(object, with[i].template as<Passed<A>>()...);
                }
              }(std::index_sequence_for<A...>());
            }};
  }
  template <class A>
  using Passed = std::conditional_t<detail::isObject<A>, A, std::remove_cvref_t<A>>;

  Members& members_;
};

}  // namespace quav
