#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/scene.h"
#include "foundation/singletons/per_engine.h"
#include "foundation/singletons/reset_helper.h"

namespace quav {

// What all single instances have in common, whatever their class.
class SingletonBehaviourBase : public Component {
 public:
  static constexpr std::string_view SINGLETON = "KQ.Singleton";

 protected:
  // The one to use of those in the scene. Makes one when there is none, unless the class is closed.
  static Component* findOrMake(const std::vector<Component*>& found, const ComponentClass& type,
                               bool canCreate);
};

// A component that exists once, such as the audio manager: found in the scene or made when first asked for,
// and kept when another scene is loaded. Once it is destroyed outside a game reset no new one is made, since
// the program is ending then; but one that stands in a later scene is taken.
//
//   class AudioManager : public SingletonBehaviour<AudioManager> { ... };
//   AudioManager::Instance()->play(clip);
template <class T>
class SingletonBehaviour : public SingletonBehaviourBase {
 public:
  // None when there is no instance and none may be made, or no engine.
  static Ref<T> Instance() {
    if (!Engine::exists()) return {};
    if (!state()->instance.isSet()) {
      const auto found = Engine::current().scene().template all<T>();
      state()->instance =
          static_cast<T*>(findOrMake({found.begin(), found.end()}, componentClass<T>(), CanCreate()));
    }
    return state()->instance;
  }
  // Never looks for one nor makes one.
  static bool Exists() { return state()->instance.alive(); }
  static bool CanCreate() { return !state()->isClosed; }

  // Says nothing and does nothing: asking for the instance has made it.
  void touch() {}

  // Classes that override it call it.
  void OnDestroyed() override {
    if (state()->instance.isSet() && state()->instance.get() != this) return;  // a surplus one
    state()->instance = nullptr;
    if (!ResetHelper::IsResetting()) state()->isClosed = true;
  }

 private:
  struct State {
    Ref<T> instance;
    bool isClosed = false;
  };
  static PerEngine<State>& state() {
    static auto& state = *new PerEngine<State>;
    return state;
  }
};

}  // namespace quav
