#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <source_location>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/error.h"
#include "base/field_traits.h"
#include "base/value.h"

namespace quav {

class Type;
template <class T>
class TypeBuilder;
template <class T>
const Type& typeOf();

// A pointer to some member, for those who know of which type it is. To keep it in a standard holder would
// cost the compiler a good part of what a class's description takes.
class MemberPointer {
 public:
  template <class M>
  explicit MemberPointer(const M& member) {
    static_assert(std::is_trivially_copyable_v<M> && sizeof(M) <= sizeof(bytes_));
    std::memcpy(bytes_.data(), &member, sizeof(M));
  }
  template <class M>
  M as() const {
    M member;
    std::memcpy(&member, bytes_.data(), sizeof(M));
    return member;
  }

 private:
  std::array<std::byte, 4 * sizeof(void*)> bytes_{};  // room for a getter and a setter
};

// A class as data: its name, its base, and by name the fields that data can set and the operations that data
// can call. A class describes itself once:
//
//   static void describe(TypeBuilder<Bouncer>& type) {
//     type.base<Component>();
//     type.fields<&Bouncer::height_>();
//     type.operation("Bounce", &Bouncer::bounce);
//   }
class Type {
 public:
  struct Field {
    std::string name;
    void (*set)(const Field&, void* object, const Value&, FieldContext&);
    Value (*get)(const Field&, const void* object, FieldContext&);
    MemberPointer member;   // what `set` and `get` need to find the field
    bool isRecord = false;  // setting some of its members leaves the others as they are
    // Of a reference: lets an unset one find what bears the field's name.
    void (*findByName)(const Field&, void* object, FieldContext&) = nullptr;
    bool isNeeded = false;  // whether it found something; content without it is wrong
  };
  struct Operation {
    std::string name;
    bool takesArgument;
    void (*call)(const Operation&, void* object, const Value& argument, FieldContext&);
    MemberPointer method;
  };

  const std::string& name() const { return name_; }          // "Bouncer"
  const std::string& fullName() const { return fullName_; }  // "quav::Bouncer"
  const Type* base() const { return base_; }
  bool isA(const Type& other) const;

  // The fields and operations of this class alone; the look-ups also ask the bases.
  const std::vector<Field>& fields() const { return fields_; }
  const std::vector<Operation>& operations() const { return operations_; }
  const Field* findField(std::string_view name) const;
  const Operation* findOperation(std::string_view name) const;

 private:
  template <class T>
  friend class TypeBuilder;
  template <class T>
  friend const Type& typeOf();

  std::string name_, fullName_;
  const Type* base_ = nullptr;
  std::vector<Field> fields_;
  std::vector<Operation> operations_;
};

namespace detail {
// "height", cut out of the compiler's own name for &Bouncer::height_.
template <auto member>
std::string memberName() {
  std::string_view name = std::source_location::current().function_name();
  name = name.substr(0, name.find_last_not_of("_]") + 1);
  return std::string(name.substr(name.rfind(':') + 1));
}
}  // namespace detail

template <class T>
concept Described = requires(TypeBuilder<T>& builder) { T::describe(builder); };

// Fills in the description of T. Described classes inherit singly, so that an object of a derived class
// stands at the address of its base and the base's fields can be used on it as they are.
template <class T>
class TypeBuilder {
 public:
  explicit TypeBuilder(Type& type) : type_(type) {}

  template <class Base>
  void base() {
    static_assert(std::is_base_of_v<Base, T>);
    type_.base_ = &typeOf<Base>();
  }

  // A plain member.
  template <class C, class M>
    requires(!std::is_function_v<M>)
  void field(std::string name, M C::* member) {
    using Member = M C::*;
    type_.fields_.push_back(
        {std::move(name),
         [](const Type::Field& field, void* object, const Value& value, FieldContext& context) {
           FieldTraits<M>::read(static_cast<T*>(object)->*field.member.as<Member>(), value, context);
         },
         [](const Type::Field& field, const void* object, FieldContext& context) {
           return FieldTraits<M>::write(static_cast<const T*>(object)->*field.member.as<Member>(), context);
         },
         MemberPointer(member), Described<M>});
    if constexpr (requires(M& found, FieldContext& context) {
                    FieldTraits<M>::findByName(found, std::string(), context);
                  }) {
      type_.fields_.back().findByName = [](const Type::Field& field, void* object, FieldContext& context) {
        FieldTraits<M>::findByName(static_cast<T*>(object)->*field.member.as<Member>(), field.name, context);
      };
    }
  }

  // Members that data names as the class does, but for a line at the end.
  template <auto... members>
  void fields() {
    (field(detail::memberName<members>(), members), ...);
  }

  // The same for references that must find their objects: a template that leaves one unset is reported.
  template <auto... members>
  void needs() {
    const std::size_t first = type_.fields_.size();
    fields<members...>();
    for (std::size_t i = first; i < type_.fields_.size(); ++i) type_.fields_[i].isNeeded = true;
  }

  // A property behind a pair of methods.
  template <class G, class S, class C1, class C2, class R>
  void field(std::string name, G (C1::*getter)() const, R (C2::*setter)(S)) {
    using M = std::remove_cvref_t<S>;
    struct Accessors {
      G (C1::*get)() const;
      R (C2::*set)(S);
    };
    type_.fields_.push_back(
        {std::move(name),
         [](const Type::Field& field, void* object, const Value& value, FieldContext& context) {
           T& self = *static_cast<T*>(object);
           const auto [get, set] = field.member.as<Accessors>();
           M member((self.*get)());
           FieldTraits<M>::read(member, value, context);
           (self.*set)(std::move(member));
         },
         [](const Type::Field& field, const void* object, FieldContext& context) {
           const auto get = field.member.as<Accessors>().get;
           return FieldTraits<M>::write((static_cast<const T*>(object)->*get)(), context);
         },
         MemberPointer(Accessors{getter, setter}), Described<M>});
  }

  // An operation without arguments, or with one that data can supply.
  template <class C, class R, class... A>
    requires(sizeof...(A) <= 1)
  void operation(std::string name, R (C::*method)(A...)) {
    using Method = R (C::*)(A...);
    type_.operations_.push_back(
        {std::move(name), sizeof...(A) == 1,
         [](const Type::Operation& operation, void* object, const Value& argument, FieldContext& context) {
           const Method call = operation.method.as<Method>();
           T& self = *static_cast<T*>(object);
           if constexpr (sizeof...(A) == 0) {
             (self.*call)();
           } else {
             std::tuple<std::remove_cvref_t<A>...> read;
             FieldTraits<std::tuple_element_t<0, decltype(read)>>::read(std::get<0>(read), argument, context);
             (self.*call)(std::move(std::get<0>(read)));
           }
         },
         MemberPointer(method)});
  }

 private:
  Type& type_;
};

namespace detail {
// "quav::Bouncer", cut out of the compiler's own name for this function.
template <class T>
std::string fullNameOf() {
  const std::string_view function = std::source_location::current().function_name();
  const auto start = function.find("T = ") + 4;
  return std::string(function.substr(start, function.find_first_of(";]", start) - start));
}
}  // namespace detail

// The one description of T, made on first use.
template <class T>
const Type& typeOf() {
  static const Type type = [] {
    Type made;
    made.fullName_ = detail::fullNameOf<T>();
    made.name_ = made.fullName_.substr(made.fullName_.rfind(':') + 1);
    TypeBuilder<T> builder(made);
    // A class that does not describe itself must not inherit the description of its base.
    if constexpr (requires { T::describe(builder); }) T::describe(builder);
    return made;
  }();
  return type;
}

// A described record is written as a table with one member for each field.
template <Described T>
struct FieldTraits<T> {
  static void read(T& record, const Value& value, FieldContext& context) {
    for (const auto& [name, member] : value.table()) {
      const Type::Field* field = typeOf<T>().findField(name);
      if (!field) throw NotFoundError(typeOf<T>().name() + " has no field " + name);
      field->set(*field, &record, member, context);
    }
  }
  static Value write(const T& record, FieldContext& context) {
    Table table;
    for (const Type* type = &typeOf<T>(); type; type = type->base()) {
      for (const Type::Field& field : type->fields()) table[field.name] = field.get(field, &record, context);
    }
    return table;
  }
};

}  // namespace quav
