#pragma once

#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/reflection/members.h"

namespace quav {

// Reaches the members of an object, or the static ones of a class, by name, for tools that know the names
// only when they run. What a class describes for content can be reached at once; the rest once the class has
// been registered. A name that a class does not have throws NotFoundError, and a value that does not fit
// CastError.
//
// Without a class the object's own is searched. An object that is passed on goes as a pointer.
struct Encapsulation {
  static constexpr std::string_view INTERNAL_UNWRAPPER = "INTERNAL_UNWRAPPER";

  // Adds what `T::reflect` tells; see MemberBuilder. Also for the bases whose members are to be found.
  template <class T>
  static void Register() {
    Members& members = Members::of(typeOf<T>());
    if (std::exchange(members.isRegistered, true)) return;
    MemberBuilder<T> builder(members);
    T::reflect(builder);
    addName(typeOf<T>());
  }

  // --- classes
  static const Type* GetType(std::string_view fullName);  // "quav.Bouncer"; none when nobody has that name
  // Also from an interface, and from the class template of a base.
  static bool InheritsFrom(const Type& type, const Type& baseType);
  template <class Base>
  static bool InheritsFrom(const Type& type) {
    return InheritsFrom(type, typeOf<Base>());
  }
  // With `inherit` the types may also derive from those of the parameters.
  static bool HasParamaters(const MethodInfo& method, const std::vector<const Type*>& types, bool inherit);

  // --- members, or none. The first that is found under a name is the one from then on.
  static const FieldInfo* GetFieldInfo(const Type& type, Target target, std::string_view name);
  static const FieldInfo* GetPropertyInfo(const Type& type, Target target, std::string_view name);
  static const EventInfo* GetEventInfo(const Type& type, Target target, std::string_view name);
  // Without a return type any will do.
  static const MethodInfo* GetMethodInfo(const Type& type, Target target, std::string_view name,
                                         const Type* returnType, const std::vector<const Type*>& parameters);

  // --- fields
  template <class T = Untyped>
  static T GetField(const Type& type, Target target, std::string_view name) {
    return get(GetFieldInfo(type, target, name), type, target, name).template as<T>();
  }
  template <class T = Untyped>
  static T GetField(Target target, std::string_view name) {
    return GetField<T>(typeOfTarget(target, name), target, name);
  }
  template <class TTarget, class T>
  static T GetField(Target target, std::string_view name) {
    return GetField<T>(typeOf<TTarget>(), target, name);
  }
  static void SetField(const Type& type, Target target, std::string_view name, const Untyped& value) {
    set(GetFieldInfo(type, target, name), type, target, name, value);
  }
  static void SetField(Target target, std::string_view name, const Untyped& value) {
    SetField(typeOfTarget(target, name), target, name, value);
  }
  template <class TTarget, class T>
  static void SetField(Target target, std::string_view name, const std::type_identity_t<T>& value) {
    SetField(typeOf<TTarget>(), target, name, value);
  }

  // --- properties
  template <class T = Untyped>
  static T GetProperty(const Type& type, Target target, std::string_view name) {
    return get(GetPropertyInfo(type, target, name), type, target, name).template as<T>();
  }
  template <class T = Untyped>
  static T GetProperty(Target target, std::string_view name) {
    return GetProperty<T>(typeOfTarget(target, name), target, name);
  }
  template <class TTarget, class T>
  static T GetProperty(Target target, std::string_view name) {
    return GetProperty<T>(typeOf<TTarget>(), target, name);
  }
  static void SetProperty(const Type& type, Target target, std::string_view name, const Untyped& value) {
    set(GetPropertyInfo(type, target, name), type, target, name, value);
  }
  static void SetProperty(Target target, std::string_view name, const Untyped& value) {
    SetProperty(typeOfTarget(target, name), target, name, value);
  }

  // --- methods, found by the declared types of their arguments
  struct Argument {
    const Type& type;
    Untyped value;
  };
  using Arguments = std::vector<Argument>;

  // Whatever the method gives back.
  static void CallVoidMethod(const Type& type, Target target, std::string_view name,
                             const Arguments& arguments) {
    call(type, target, name, nullptr, arguments);
  }
  static void CallVoidMethod(Target target, std::string_view name, const Arguments& arguments) {
    call(typeOfTarget(target, name), target, name, nullptr, arguments);
  }
  template <class... TP>
  static void CallVoidMethod(const Type& type, Target target, std::string_view name, TP... arguments) {
    call(type, target, name, nullptr, {{declaredType<TP>(), arguments}...});
  }
  template <class... TP>
  static void CallVoidMethod(Target target, std::string_view name, TP... arguments) {
    call(typeOfTarget(target, name), target, name, nullptr, {{declaredType<TP>(), arguments}...});
  }

  // Only one that returns just that type.
  static Untyped CallMethod(const Type& type, Target target, std::string_view name, const Type& returnType,
                            const Arguments& arguments) {
    return call(type, target, name, &returnType, arguments);
  }
  static Untyped CallMethod(Target target, std::string_view name, const Type& returnType,
                            const Arguments& arguments) {
    return call(typeOfTarget(target, name), target, name, &returnType, arguments);
  }
  template <class TReturn, class... TP>
  static TReturn CallMethod(const Type& type, Target target, std::string_view name, TP... arguments) {
    return call(type, target, name, &declaredType<TReturn>(), {{declaredType<TP>(), arguments}...})
        .template as<TReturn>();
  }
  template <class TReturn, class... TP>
  static TReturn CallMethod(Target target, std::string_view name, TP... arguments) {
    return CallMethod<TReturn, TP...>(typeOfTarget(target, name), target, name, arguments...);
  }

  // --- events, heard by a method of a tracked object
  template <class Owner, class C, class R, class... A>
  static void RegisterEvent(const Type& type, Target target, std::string_view name, Owner* owner,
                            R (C::*eventFunction)(A...)) {
    event<A...>(type, target, name).subscribe(owner, eventFunction);
  }
  template <class Owner, class C, class R, class... A>
  static void UnregisterEvent(const Type& type, Target target, std::string_view name, Owner* owner,
                              R (C::*eventFunction)(A...)) {
    event<A...>(type, target, name).unsubscribe(owner, eventFunction);
  }

 private:
  static void addName(const Type& type);
  static const Type& typeOfTarget(Target target, std::string_view name);
  static Untyped get(const FieldInfo* field, const Type& type, Target target, std::string_view name);
  static void set(const FieldInfo* field, const Type& type, Target target, std::string_view name,
                  const Untyped& value);
  static Untyped call(const Type& type, Target target, std::string_view name, const Type* returnType,
                      const Arguments& arguments);
  static std::any findEvent(const Type& type, Target target, std::string_view name);
  template <class... A>
  static Event<A...>& event(const Type& type, Target target, std::string_view name) {
    const std::any found = findEvent(type, target, name);
    if (auto* const* event = std::any_cast<Event<A...>*>(&found)) return **event;
    throw CastError(std::string(name) + " tells something else than the handler wants to hear");
  }
};

}  // namespace quav
