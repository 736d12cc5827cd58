#include "base/type.h"

#include <algorithm>

namespace quav {
namespace {

template <class Member>
const Member* findUp(const Type* type, std::string_view name,
                     const std::vector<Member>& (Type::*members)() const) {
  for (; type; type = type->base()) {
    const auto& own = (type->*members)();
    const auto found = std::ranges::find(own, name, &Member::name);
    if (found != own.end()) return &*found;
  }
  return nullptr;
}

}  // namespace

bool Type::isA(const Type& other) const {
  for (const Type* type = this; type; type = type->base_) {
    if (type == &other) return true;
  }
  return false;
}

const Type::Field* Type::findField(std::string_view name) const { return findUp(this, name, &Type::fields); }
const Type::Operation* Type::findOperation(std::string_view name) const {
  return findUp(this, name, &Type::operations);
}

}  // namespace quav
