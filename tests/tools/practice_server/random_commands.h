#pragma once

#include <random>

#include "client/game_server_state.h"
#include "commands/breeding/breeding.h"
#include "commands/crafting/collecting.h"
#include "commands/crafting/queueing.h"
#include "commands/crafting/selling.h"
#include "commands/entities/collecting.h"
#include "commands/entities/favorites.h"
#include "commands/entities/settings.h"
#include "commands/exploring/missions.h"
#include "commands/exploring/rift.h"
#include "commands/structures/slots.h"
#include "commands/structures/speedups.h"
#include "model/catalogue/game_static_state.h"
#include "model/player/player_state.h"

namespace quav {

// Commands of every kind, about anything that there is. Few of them are valid.
class RandomCommands {
 public:
  explicit RandomCommands(std::mt19937& random) : random_(random) {
    const GameServerState& game = GameServerState::Instance();
    for (const WorldEntityPtr& entity : game.activePlayer->getInstanceItems()) {
      instances_.push_back(entity->instanceId);
    }
    for (const auto& [id, entry] : game.staticData->itemList()) entries_.push_back(id);
  }

  std::shared_ptr<ServerCommand> next() {
    static constexpr std::array makers{
        &RandomCommands::make<GameEntityCollect>,       &RandomCommands::make<GameEntityUpdateLikedItem>,
        &RandomCommands::make<GameEntityFavorite>,      &RandomCommands::make<GameEntityRefreshFavorite>,
        &RandomCommands::make<GameEntityMute>,          &RandomCommands::make<GameEntityRename>,
        &RandomCommands::make<GameEntityCostumeChange>, &RandomCommands::make<GameEntityUnlockCostume>,
        &RandomCommands::make<GameStructureSpeedup>,    &RandomCommands::make<GameStructureSpeedupAd>,
        &RandomCommands::make<GameStructureAddSlot>,    &RandomCommands::make<GameHatcherySyncSlots>,
        &RandomCommands::make<GameBreederBreed>,        &RandomCommands::make<GameBreederCollect>,
        &RandomCommands::make<GameHatcherCollect>,      &RandomCommands::make<GameCraftQueueAdd>,
        &RandomCommands::make<GameCraftQueueAddPair>,   &RandomCommands::make<GameCraftQueueCancel>,
        &RandomCommands::make<GameCraftQueueCollect>,   &RandomCommands::make<GameCraftQueueSell>,
        &RandomCommands::make<GameExploreCave>,         &RandomCommands::make<GameMakeAWish>,
        &RandomCommands::make<GameDeconstructItem>,     &RandomCommands::make<GameRiftExploreCollect>,
    };
    return (this->*makers[random_() % makers.size()])();
  }

 private:
  template <class Command>
  std::shared_ptr<ServerCommand> make() {
    const auto command = GameServerState::Instance().command<Command>();
    std::apply([&](auto&... fields) { (this->fill(fields), ...); }, command->fields());
    if constexpr (std::is_base_of_v<ServerEntityCommand, Command>) command->instanceId = anyOf(instances_);
    return command;
  }

  std::int32_t anyOf(const std::vector<std::int32_t>& ids) { return ids[random_() % ids.size()]; }
  void fill(bool& field) { field = random_() % 2; }
  void fill(std::string& field) { field = std::string(random_() % 5, 'a'); }
  template <std::integral T>
  void fill(T& field) {
    const int kind = static_cast<int>(random_() % 3);
    field = static_cast<T>(kind == 0   ? anyOf(instances_)
                           : kind == 1 ? anyOf(entries_)
                                       : static_cast<std::int32_t>(random_() % 20) - 1);
  }

  template <class T>
  void fill(std::optional<T>& field) {
    if (random_() % 2) fill(field.emplace());
  }

  std::mt19937& random_;
  std::vector<std::int32_t> instances_, entries_;
};

}  // namespace quav
