#pragma once

#include <cstdint>
#include <span>
#include <unordered_map>
#include <vector>

namespace quav {

class GameStaticState;
class RecipeStatic;
class StructureStatic;

// Who makes what, the other way round than the recipes and their books have it.
class RecipeIndex {
 public:
  explicit RecipeIndex(const GameStaticState& catalogue);

  // The recipes that yield an entry, in the catalogue's order.
  std::span<const RecipeStatic* const> makers(std::int32_t entityId) const;
  // The structures that work on a recipe, by id.
  std::span<const StructureStatic* const> workshops(std::int32_t recipeId) const;

 private:
  std::unordered_map<std::int32_t, std::vector<const RecipeStatic*>> makers_;
  std::unordered_map<std::int32_t, std::vector<const StructureStatic*>> workshops_;
};

}  // namespace quav
