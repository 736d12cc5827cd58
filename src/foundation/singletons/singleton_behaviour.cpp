#include "foundation/singletons/singleton_behaviour.h"

#include "foundation/log/output.h"

namespace quav {

Component* SingletonBehaviourBase::findOrMake(const std::vector<Component*>& found,
                                              const ComponentClass& type, bool canCreate) {
  const std::string name = "(singleton) " + type.type.fullName();
  if (found.size() > 1) {
    Output::LogError(
        SINGLETON,
        "[SingletonBehavior] Something went really wrong - there should never be more than 1 singleton! "
        "Reopenning the scene might fix it.: {}",
        type.type.name());
  } else if (found.size() == 1) {
    found[0]->object().setName(name);
    Output::Log(SINGLETON,
                "[SingletonBehavior] Using instance already created: '{}', which is now kept across scenes",
                name);
  } else if (!canCreate) {
    Output::LogWarning(
        SINGLETON,
        "[SingletonBehavior] Instance '{}' already destroyed on application quit. Won't create again - "
        "returning null.",
        type.type.fullName());
    return nullptr;
  }

  Component& instance = found.empty() ? Engine::current().scene().create(name).add(type) : *found[0];
  instance.object().setKept(true);
  if (found.empty()) {
    Output::Log(
        SINGLETON,
        "[SingletonBehavior] An instance of {} is needed in the scene, so '{}' was created, which is kept "
        "across scenes.",
        type.type.fullName(), instance.object().toString());
  }
  return &instance;
}

}  // namespace quav
