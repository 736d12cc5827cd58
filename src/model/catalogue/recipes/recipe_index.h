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
  std::span<const RecipeStatic* const> makers(std::int32_t entityId) const { return of(makers_, entityId); }
  // The structures that work on a recipe, by id.
  std::span<const StructureStatic* const> workshops(std::int32_t recipeId) const {
    return of(workshops_, recipeId);
  }

 private:
  template <class T>
  using ById = std::unordered_map<std::int32_t, std::vector<const T*>>;

  template <class T>
  static std::span<const T* const> of(const ById<T>& lists, std::int32_t id) {
    const auto found = lists.find(id);
    return found == lists.end() ? std::span<const T* const>() : found->second;
  }

  ById<RecipeStatic> makers_;
  ById<StructureStatic> workshops_;
};

}  // namespace quav
