#pragma once

#include <cstdint>
#include <vector>

namespace quav {

class EntityStatic;
class InventoryEntity;
class PlayerState;
class RecipeBookStatic;
class RecipeStatic;
class WorldEntity;

// The recipe for what goes in or should come out; none when nothing matches.

const RecipeStatic* findRecipe(const RecipeBookStatic& book, std::int32_t resultId);
// To its next level. Some structures have an order instead.
const RecipeStatic* findUpgradeRecipe(const WorldEntity& structure);
bool isUpgrade(const RecipeStatic& recipe);  // its count is the level that it leads to
bool recipeLocked(const PlayerState& player, const RecipeStatic& recipe);

// --- monsters
const RecipeStatic* findHarvestRecipe(const WorldEntity& structure,
                                      const std::vector<const WorldEntity*>& entities);
const RecipeStatic* findBreedRecipe(const WorldEntity& structure, const WorldEntity* first,
                                    const WorldEntity* second);
const RecipeStatic* findFertilizeRecipe(const RecipeBookStatic& book, std::int32_t breedingResult);
const RecipeStatic* findMonsterRecipe(std::int32_t monsterId);  // that hatches it
const RecipeStatic* findCostumeRecipe(std::int32_t costumeId);
// A monster explores the cave as deep as it has genes, and finds what goes with its first one.
const RecipeStatic* findCaveRecipe(const WorldEntity& structure, const WorldEntity& monster);
const RecipeStatic* findCaveGeneRecipe(const WorldEntity& structure, const WorldEntity& monster);

// --- items
const RecipeStatic* findWhirlPool(const WorldEntity& structure, const EntityStatic& first,
                                  const EntityStatic& second);
// For this very entry, not an equal one; the deconstructor's too.
const RecipeStatic* findWishingWellRecipe(const WorldEntity& structure, const InventoryEntity& item);

}  // namespace quav
