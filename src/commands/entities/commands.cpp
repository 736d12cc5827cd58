#include "commands/command_table.h"
#include "commands/entities/buying_entities.h"
#include "commands/entities/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/entities/gifts.h"
#include "commands/entities/moving.h"
#include "commands/entities/selling.h"
#include "commands/entities/settings.h"
#include "model/game/command_registry.h"

namespace quav {

void addEntityCommands(CommandRegistry& registry) {
  registry.add<GameEntityBuy>();
  registry.add<GameEntityBuyMissing>();
  registry.add<GameEntityCollect>();
  registry.add<GameEntityCostumeChange>();
  registry.add<GameEntityFavorite>();
  registry.add<GameEntityMove>();
  registry.add<GameEntityMute>();
  registry.add<GameEntityRefreshFavorite>();
  registry.add<GameEntityRename>();
  registry.add<GameEntityRestore>();
  registry.add<GameEntitySell>();
  registry.add<GameEntityStorage>();
  registry.add<GameEntityUnlockCostume>();
  registry.add<GameEntityUpdateLikedItem>();
  registry.add<GameMonsterGift>();
}

}  // namespace quav
