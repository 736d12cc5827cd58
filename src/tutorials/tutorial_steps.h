#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "tutorials/tutorial_base.h"

namespace quav {

// The classes of steps, by name. Each file in `steps/` adds its own.
class TutorialSteps {
 public:
  template <class... Steps>
  void add() {
    (byName_.emplace(typeOf<Steps>().name(), [] { return std::make_unique<Steps>(); }), ...);
  }
  std::unique_ptr<TutorialBase> make(std::string_view name) const;  // throws when there is none

 private:
  std::map<std::string, std::function<std::unique_ptr<TutorialBase>()>, std::less<>> byName_;
};

void addBreedingSteps(TutorialSteps& steps);
void addCraftingSteps(TutorialSteps& steps);
void addCrystalSteps(TutorialSteps& steps);
void addFeedingSteps(TutorialSteps& steps);
void addGoalSteps(TutorialSteps& steps);
void addHatchingSteps(TutorialSteps& steps);
void addIntroSteps(TutorialSteps& steps);
void addRiftSteps(TutorialSteps& steps);
void addStarChartSteps(TutorialSteps& steps);
void addStoreSteps(TutorialSteps& steps);
void addTeleporterSteps(TutorialSteps& steps);
void addVaultSteps(TutorialSteps& steps);

std::unique_ptr<TutorialBase> makeTutorialStep(std::string_view name);

}  // namespace quav
