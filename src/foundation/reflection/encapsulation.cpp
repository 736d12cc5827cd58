#include "foundation/reflection/encapsulation.h"

#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "foundation/log/output.h"

namespace quav {
namespace {

const Type::Field& field(const Component& target, std::string_view name) {
  if (const Type::Field* found = target.type().findField(name)) return *found;
  throw NotFoundError(fmt::format("{} has no field {}", target.type().name(), name));
}

}  // namespace

const Type* Encapsulation::GetType(std::string_view fullName) {
  for (const auto& [name, type] : Engine::current().assets().componentTypes()) {
    if (type->type.fullName() == fullName) return &type->type;
  }
  return nullptr;
}

Value Encapsulation::GetField(const Component& target, std::string_view name) {
  const Type::Field& found = field(target, name);
  return found.get(found, &target, target.engine().assets());
}

void Encapsulation::SetField(Component& target, std::string_view name, const Value& value) {
  const Type::Field& found = field(target, name);
  found.set(found, &target, value, target.engine().assets());
}

void Encapsulation::CallVoidMethod(Component& target, std::string_view name, const Value& argument) {
  const Type::Operation* operation = target.type().findOperation(name);
  if (!operation || operation->takesArgument == argument.isNull()) {
    Output::LogError(INTERNAL_UNWRAPPER, "Failed to match method {} on {}", name, target.type().fullName());
    throw NotFoundError(fmt::format("{} has no operation {}", target.type().name(), name));
  }
  operation->call(*operation, &target, argument, target.engine().assets());
}

}  // namespace quav
