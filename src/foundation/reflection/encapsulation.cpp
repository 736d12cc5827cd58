#include "foundation/reflection/encapsulation.h"

#include <map>
#include <unordered_map>

#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "foundation/log/output.h"
#include "foundation/reflection/full_name.h"

namespace quav {
namespace {

// What tells methods of one name apart.
struct MethodParameters {
  std::vector<const Type*> parameters;

  bool operator==(const MethodParameters&) const = default;
  struct Hash {
    std::size_t operator()(const MethodParameters& key) const {
      std::uint32_t hash = 17;
      for (const Type* type : key.parameters)
        hash = hash * 23 + static_cast<std::uint32_t>(std::hash<const Type*>()(type));
      return hash;
    }
  };
};

template <class Found>
using ByName = std::map<const Type*, std::map<std::string, Found, std::less<>>>;

// The first that fits: of those that only the class itself may use, and then of those for everybody. Nearer
// classes come first, and what a base keeps to itself is out of reach.
template <class Member, class Fits>
const Member* search(std::deque<Member> Members::* members, const Type& type, Target target,
                     std::string_view name, const Fits& fits) {
  for (const bool isPublic : {false, true}) {
    for (const Type* part = &type; part; part = part->base()) {
      for (const Member& member : Members::of(*part).*members) {
        const bool isInReach = part == &type || member.visibility != Visibility::Private;
        if (isInReach && (member.visibility == Visibility::Public) == isPublic && member.name == name &&
            member.isStatic == !target.type() && fits(member))
          return &member;
      }
    }
  }
  return nullptr;
}

template <class Member>
const Member* find(ByName<const Member*>& known, std::deque<Member> Members::* members, const Type& type,
                   Target target, std::string_view name) {
  auto& ofType = known[&type];
  if (const auto found = ofType.find(name); found != ofType.end()) return found->second;
  const Member* member = search(members, type, target, name, [](const Member&) { return true; });
  if (member) ofType.emplace(name, member);
  return member;
}

// Where the member finds what it belongs to.
void* selfOf(const MemberInfo* member, const Type& type, Target target, std::string_view name) {
  if (!member) throw NotFoundError(fmt::format("{} has no {}", fullNameOf(type), name));
  void* self = target.as(*member->owner);
  if (!self && !member->isStatic)
    throw CastError(fmt::format("{} belongs to an object of {}", name, fullNameOf(*member->owner)));
  return self;
}

std::map<std::string, const Type*, std::less<>>& registered() {
  static auto& types = *new std::map<std::string, const Type*, std::less<>>;
  return types;
}

}  // namespace

// --- classes

void Encapsulation::addName(const Type& type) { registered().emplace(fullNameOf(type), &type); }

const Type* Encapsulation::GetType(std::string_view fullName) {
  if (const auto found = registered().find(fullName); found != registered().end()) return found->second;
  if (!Engine::exists()) return nullptr;
  for (const auto& [name, component] : Engine::current().assets().componentTypes()) {
    if (fullNameOf(component->type) == fullName) return &component->type;
  }
  return nullptr;
}

bool Encapsulation::InheritsFrom(const Type& type, const Type& baseType) {
  for (const Type* part = &type; part; part = part->base()) {
    const Members& members = Members::of(*part);
    const auto leadsThere = [&](const Members::Interface& each) {
      return InheritsFrom(*each.type, baseType);
    };
    if (part == &baseType || members.genericDefinition == &baseType ||
        std::ranges::any_of(members.interfaces, leadsThere))
      return true;
  }
  return false;
}

bool Encapsulation::HasParamaters(const MethodInfo& method, const std::vector<const Type*>& types,
                                  bool inherit) {
  const auto fits = [inherit](const Type* given, const Type* declared) {
    // Whoever takes data reads from it what was given.
    return given == declared ||
           (inherit && (declared == &typeOf<Value>() || InheritsFrom(*given, *declared)));
  };
  return std::ranges::equal(types, method.parameters, fits);
}

// --- members

const FieldInfo* Encapsulation::GetFieldInfo(const Type& type, Target target, std::string_view name) {
  static auto& typeToFields = *new ByName<const FieldInfo*>;
  return find(typeToFields, &Members::fields, type, target, name);
}
const FieldInfo* Encapsulation::GetPropertyInfo(const Type& type, Target target, std::string_view name) {
  static auto& typeToProperties = *new ByName<const FieldInfo*>;
  return find(typeToProperties, &Members::properties, type, target, name);
}
const EventInfo* Encapsulation::GetEventInfo(const Type& type, Target target, std::string_view name) {
  static auto& typeToEvents = *new ByName<const EventInfo*>;
  return find(typeToEvents, &Members::events, type, target, name);
}

const MethodInfo* Encapsulation::GetMethodInfo(const Type& type, Target target, std::string_view name,
                                               const Type* returnType,
                                               const std::vector<const Type*>& parameters) {
  using Overloads = std::unordered_map<MethodParameters, const MethodInfo*, MethodParameters::Hash>;
  static auto& typeToMethods = *new ByName<Overloads>;
  Overloads& overloads = typeToMethods[&type][std::string(name)];
  if (const auto found = overloads.find({parameters}); found != overloads.end()) return found->second;

  const MethodInfo* method = search(&Members::methods, type, target, name, [&](const MethodInfo& candidate) {
    return (!returnType || candidate.returnType == returnType) && HasParamaters(candidate, parameters, true);
  });
  if (method) {
    overloads.emplace(MethodParameters{parameters}, method);
  } else {
    Output::LogError(INTERNAL_UNWRAPPER, "Failed to match method {} on {}", name, fullNameOf(type));
  }
  return method;
}

// --- use

const Type& Encapsulation::typeOfTarget(Target target, std::string_view name) {
  if (target.type()) return *target.type();
  throw NotFoundError(fmt::format("there is no object that could have {}", name));
}

Untyped Encapsulation::get(const FieldInfo* field, const Type& type, Target target, std::string_view name) {
  void* const self = selfOf(field, type, target, name);
  return field->get(self);
}

void Encapsulation::set(const FieldInfo* field, const Type& type, Target target, std::string_view name,
                        const Untyped& value) {
  void* const self = selfOf(field, type, target, name);
  if (!field->set) throw NotFoundError(fmt::format("{} of {} can only be read", name, fullNameOf(type)));
  field->set(self, value);
}

Untyped Encapsulation::call(const Type& type, Target target, std::string_view name, const Type* returnType,
                            const Arguments& arguments) {
  std::vector<const Type*> types;
  std::vector<Untyped> values;
  for (const Argument& argument : arguments) {
    types.push_back(&argument.type);
    values.push_back(argument.value);
  }
  const MethodInfo* method = GetMethodInfo(type, target, name, returnType, types);
  void* const self = selfOf(method, type, target, name);
  return method->call(self, values);
}

std::any Encapsulation::findEvent(const Type& type, Target target, std::string_view name) {
  const EventInfo* event = GetEventInfo(type, target, name);
  void* const self = selfOf(event, type, target, name);
  return event->get(self);
}

}  // namespace quav
