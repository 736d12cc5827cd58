#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"

namespace quav {

class TutorialBase;
class TutorialLocks;
class TutorialMenu;
class TutorialSet;
struct TutorialStatic;

// Runs one tutorial from where the player left it. The HUD makes it, and has one at most.
class TutorialLauncherScript : public Component {
 public:
  TutorialLauncherScript();
  ~TutorialLauncherScript() override;
  static void describe(TypeBuilder<TutorialLauncherScript>& type);

  void Init(std::shared_ptr<const TutorialSet> set);
  // The same, as soon as there is an island with all that stands on it.
  Routine<> WaitForGridToSync(std::shared_ptr<const TutorialSet> set);
  void DestroyTutorial();  // at any moment; all that it has locked is free at once
  bool isRunning() const { return locks_ != nullptr; }
  const std::shared_ptr<const TutorialSet>& set() const { return set_; }

  void OnDestroyed() override;

 private:
  Routine<> run();
  Routine<bool> teach(const TutorialStatic& data);  // gives false when it is not learnt
  static Routine<> collect(const TutorialStatic& data);

  std::shared_ptr<const TutorialSet> set_;
  Ref<TutorialMenu> menu_;
  std::unique_ptr<TutorialLocks> locks_;
  std::unique_ptr<TutorialBase> step_;
};

}  // namespace quav
