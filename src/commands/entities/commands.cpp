#include "commands/command_table.h"
#include "commands/entities/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/entities/settings.h"
#include "commands/framework/command_registry.h"

namespace quav {

void addEntityCommands(CommandRegistry& registry) {
  registry.add<GameEntityCollect>();
  registry.add<GameEntityCostumeChange>();
  registry.add<GameEntityFavorite>();
  registry.add<GameEntityMute>();
  registry.add<GameEntityRefreshFavorite>();
  registry.add<GameEntityRename>();
  registry.add<GameEntityUnlockCostume>();
  registry.add<GameEntityUpdateLikedItem>();
}

}  // namespace quav
