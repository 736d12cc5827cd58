#pragma once

#include <memory>

#include "engine/scene/component.h"
#include "ui/core/tutorial_port.h"

namespace quav {

class TutorialLauncherScript;

// Begins tutorials below the HUD, one at a time.
class HudTutorials final : public Component, public TutorialPort {
 public:
  static void describe(TypeBuilder<HudTutorials>& type);

  bool LaunchTutorial(std::shared_ptr<const TutorialSet> set = nullptr) override;
  bool isTeaching() const override { return Tutorial(); }
  TutorialLauncherScript* Tutorial() const;  // none when none runs

  void OnCreated() override { install(*this); }
  void OnDestroyed() override { uninstall(*this); }

 private:
  std::shared_ptr<const TutorialSet> introTutorialSet_;
  Ref<TutorialLauncherScript> tutorial_;
};

}  // namespace quav
