#include "model/rules/work.h"

#include "base/numbers.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/game/validation_code.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"

namespace quav {

bool hasFreeSlot(const Structure& structure) {
  if (isCastle(structure)) return true;
  const CraftingQueue& queue = structure.craftingQueue;
  const bool doesOneThing = isCave(structure) || isWishingWell(structure) || isDeconstructor(structure) ||
                            isWhirlPool(structure) || isRift(structure) || isTeleporter(structure);
  return queue.internalQueueCount() < (doesOneThing ? std::min(queue.slotCount, 1) : queue.slotCount);
}

bool hasTraveller(const Structure& structure) {
  return structure.craftingQueue.peek() &&
         (isCave(structure) || isRift(structure) || isTeleporter(structure));
}

ValidationCode canWorkOn(const PlayerState& player, const Structure& structure, const RecipeStatic& recipe) {
  if (!hasFreeSlot(structure)) return ValidationCode::INSUFFICIENT_CRAFTING_SLOTS;
  const StructureStatic* definition = structure.getStructureStatic();
  if (!definition || !definition->recipeBook.containsRecipe(&recipe)) return ValidationCode::RECIPE_NOT_FOUND;
  if (player.info.level < recipe.level) return ValidationCode::INSUFFICIENT_LEVEL;
  return recipeLocked(player, recipe) ? ValidationCode::RECIPE_NOT_FOUND : ValidationCode::SUCCESS;
}

CraftingProgress craftingProgress(const Structure& structure, ServerTime when) {
  const CraftingQueue& queue = structure.craftingQueue;
  CraftingProgress progress;
  for (std::int32_t i = 0; i < queue.internalQueueCount(); ++i) {
    if (queue.secondsSinceDone(i, when) >= 0) ++progress.complete;
  }
  if (queue.usesSeparateTimers()) return progress;
  const std::int64_t elapsed = queue.startTime.elapsedSeconds(when);
  for (const CraftingQueuedItem& item : queue.internalQueuedItems()) {
    if (progress.totalRequired == 0 || elapsed > progress.totalRequired) {
      progress.currentStart = queue.startTime;
      progress.currentStart.addSeconds(progress.totalRequired);
      progress.currentRequired = item.totalTime;
    }
    progress.totalRequired = wrappingAdd(progress.totalRequired, item.totalTime);
  }
  return progress;
}

}  // namespace quav
