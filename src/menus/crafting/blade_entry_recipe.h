#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/scene_object.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class DraggableUIElement;
class GameEntitySaleTag;
struct GameCraftQueueAdd;
class Label;
class Layout;
class RecipeStatic;
class Template;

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
  void MarkLacking();  // costs that the player cannot pay now are red

  const RecipeStatic* recipeStatic = nullptr;
  Ref<DraggableUIElement> objectSprite;
  Ref<GameEntitySaleTag> saleTag;

 private:
  void showTime(const GameCraftQueueAdd& command);
  void showCosts(GameCraftQueueAdd& command);
  void SetLocked(bool levelLocked, bool unavailable);

  std::int32_t structureId_ = 0;
  bool locked_ = false;
  Ref<Label> itemName_, quantity_, timeLabel_;
  Ref<SceneObject> timeIcon_, lock_, reducedTime_, monsterWants_, monsterBonus_;
  Ref<Layout> costList_;
  std::shared_ptr<Template> costTemplate_;
  InventoryEntityList costs_;  // as listed
};

}  // namespace quav
