#include "island/landmarks/ui_costume_trunk.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/structure.h"
#include "model/ports/interface_port.h"

namespace quav {

void UICostumeTrunk::UpdateActiveAnimation() {
  // An offer may open a recipe.
  const auto mayBeMade = [this](const RecipeStatic* recipe) {
    if (!recipe) return false;
    GameServerState& game = GameServerState::Instance();
    const auto command = game.command<GameCraftQueueAdd>(InstanceId(), recipe->databaseId);
    game.applyBestOffer(*command);
    return !recipe->getIsLocked(&command->offer());
  };
  const StructureStatic* definition = structure()->getStructureStatic();
  if (isLocked_ && definition && std::ranges::any_of(definition->recipeBook.recipes, mayBeMade)) {
    isLocked_ = false;
  }
  UIStructureConstructor::UpdateActiveAnimation();
}

void UICostumeTrunk::DisplayMenu() {
  if (!isLocked_ || structure()->craftingQueue.peek()) return UIStructureConstructor::DisplayMenu();
  InterfacePort::current().DisplayNotification("LABEL_COSTUME_TRUNK_LOCKED");
}

}  // namespace quav
