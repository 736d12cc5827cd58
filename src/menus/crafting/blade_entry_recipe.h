#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/scene_object.h"

namespace quav {

class DraggableUIElement;
class GameEntitySaleTag;
struct GameCraftQueueAdd;
class Label;
class RecipeStatic;
class SpriteWidget;

// Who would like to eat what a recipe makes.
enum class MonsterWants { nobody, somebody, favorite };

// A recipe in the list of a crafting structure. Its picture can be lifted out, unless the player's level is
// too low.
class BladeEntryRecipe final : public Component {
 public:
  static void describe(TypeBuilder<BladeEntryRecipe>& type);

  // The command is what crafting it there would be, with its best offer.
  std::shared_ptr<GameCraftQueueAdd> Init(std::int32_t structureId, const RecipeStatic& recipe);
  void SetMonsterWants(MonsterWants wants);

  const RecipeStatic* recipeStatic = nullptr;
  Ref<DraggableUIElement> objectSprite;
  Ref<GameEntitySaleTag> saleTag;

 private:
  void showTime(const GameCraftQueueAdd& command);
  void showPrice(GameCraftQueueAdd& command);
  void SetLocked(bool levelLocked, bool unavailable);

  std::int32_t structureId_ = 0;
  bool locked_ = false;
  Ref<Label> itemName_, quantity_, timeLabel_, priceLabel_;
  Ref<SceneObject> timeIcon_, reducedTime_, price_, monsterWants_, monsterBonus_;
  Ref<SpriteWidget> priceIcon_;
};

}  // namespace quav
