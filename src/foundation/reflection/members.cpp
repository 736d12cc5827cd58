#include "foundation/reflection/members.h"

#include <map>

#include "engine/assets/assets.h"
#include "engine/engine.h"

namespace quav {
namespace {

std::optional<void*> cast(void* object, const Type& type, const Type& wanted) {
  for (const Type* part = &type; part; part = part->base()) {
    if (part == &wanted) return object;
    for (const Members::Interface& interface : Members::of(*part).interfaces) {
      if (const auto found = cast(interface.cast(object), *interface.type, wanted)) return found;
    }
  }
  return std::nullopt;
}

// The description does not tell variables from properties, so each is both.
void addDescribed(Members& members, const Type& type) {
  for (const Type::Field& field : type.fields()) {
    members.fields.push_back(
        {{field.name, Visibility::Public, false, &type},
         [&field](void* object) -> Untyped { return field.get(field, object, detail::contentContext()); },
         [&field](void* object, const Untyped& value) {
           field.set(field, object, value.data(), detail::contentContext());
         }});
    members.properties.push_back(members.fields.back());
  }
  for (const Type::Operation& operation : type.operations()) {
    MethodInfo made{{operation.name, Visibility::Public, false, &type}, &typeOf<void>(), {}, {}};
    if (operation.takesArgument) made.parameters.push_back(&typeOf<Value>());
    made.call = [&operation](void* object, std::span<const Untyped> with) -> Untyped {
      operation.call(operation, object, with.empty() ? Value() : with[0].data(), detail::contentContext());
      return {};
    };
    members.methods.push_back(std::move(made));
  }
}

}  // namespace

void* Target::as(const Type& wanted) const {
  return type_ ? cast(object_, *type_, wanted).value_or(nullptr) : nullptr;
}

FieldContext& detail::contentContext() {
  static FieldContext plain;
  return Engine::exists() ? Engine::current().assets() : plain;
}

Value Untyped::data() const {
  if (const auto* plain = std::any_cast<Value>(&value_)) return *plain;
  if (isNone()) return {};
  if (!write_) throw CastError("the value is no plain data");
  return write_(value_);
}

Members& Members::of(const Type& type) {
  static auto& known = *new std::map<const Type*, Members>;
  const auto [found, isNew] = known.try_emplace(&type);
  if (isNew) addDescribed(found->second, type);
  return found->second;
}

}  // namespace quav
