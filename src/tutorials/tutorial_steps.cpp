#include "tutorials/tutorial_steps.h"

namespace quav {

std::unique_ptr<TutorialBase> TutorialSteps::make(std::string_view name) const {
  const auto found = byName_.find(name);
  if (found == byName_.end()) throw NotFoundError(fmt::format("there is no tutorial step {}", name));
  return found->second();
}

std::unique_ptr<TutorialBase> makeTutorialStep(std::string_view name) {
  static const TutorialSteps all = [] {
    TutorialSteps steps;
    addBreedingSteps(steps);
    addCraftingSteps(steps);
    addCrystalSteps(steps);
    addFeedingSteps(steps);
    addGoalSteps(steps);
    addHatchingSteps(steps);
    addIntroSteps(steps);
    addRiftSteps(steps);
    addStarChartSteps(steps);
    addStoreSteps(steps);
    addTeleporterSteps(steps);
    addVaultSteps(steps);
    return steps;
  }();
  return all.make(name);
}

}  // namespace quav
