#pragma once

#include "client/game_server_state.h"
#include "json/json_reader.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/decoration.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"

namespace quav {

constexpr std::int32_t monsterKind = 200, structureKind = 300, decorationKind = 400, homeIsland = 1,
                       limbo = 2;

template <class T>
void addKind(GameStaticState& catalogue, std::int32_t id) {
  auto kind = std::make_shared<T>();
  kind->databaseId = id;
  catalogue.addEntity(kind);
}

inline void makeCatalogue() {
  auto catalogue = std::make_shared<GameStaticState>();
  GameServerState::Instance().staticData = catalogue;
  addKind<MonsterStatic>(*catalogue, monsterKind);
  addKind<StructureStatic>(*catalogue, structureKind);
  addKind<DecorationStatic>(*catalogue, decorationKind);
  for (const std::int32_t id : {homeIsland, limbo}) {
    auto island = std::make_shared<IslandStatic>();
    island->databaseId = id;
    auto grid = std::make_shared<GridStatic>();
    grid->width = grid->height = 100;
    island->addGrid(grid);
    catalogue->addIsland(island);
  }
  for (std::int32_t id = 1; id <= 500; ++id) {
    auto quest = std::make_shared<QuestStatic>();
    quest->databaseId = id;
    catalogue->quests.Add(quest);
  }
  catalogue->playerStaticState = std::make_shared<PlayerStateStatic>();
  catalogue->playerStaticState->StartingIslands = {IslandStaticDbRef(homeIsland)};
  catalogue->playerStaticState->coreIsland = IslandStaticDbRef(homeIsland);
  catalogue->playerStaticState->limboIsland = IslandStaticDbRef(limbo);
}

// Of a player with so many placed entities and 500 quests.
inline std::string makeSave(int entities) {
  PlayerState player;
  for (const std::int32_t island : {homeIsland, limbo}) player.addGridPopulated(island, 0, ServerTime());
  for (int i = 0; i < entities; ++i) {
    const std::int32_t id = player.generateInstanceId();
    WorldEntityPtr entity;
    if (i % 4 == 0) {
      entity = std::make_shared<Monster>(monsterKind, id);
    } else if (i % 4 == 1) {
      auto structure = std::make_shared<Structure>(structureKind, id, id);
      for (int n = 0; n < 3; ++n) structure->craftingQueue.addQueue(n, 60, ServerTime(1000));
      entity = structure;
    } else {
      entity = std::make_shared<Decoration>(decorationKind, id);
    }
    entity->internalSetPosition(homeIsland, 0, i % 100, i / 100, false);
    player.addInstanceItem(entity);
  }
  for (const auto& quest : GameServerState::Instance().staticData->quests.GetList()) {
    player.activeQuests.push_back(Quest::Create(*quest));
  }
  return player.toJson().ToString();
}

// Gives an item, of which all quests hear.
struct Gain : ServerCommand {
  static constexpr std::int32_t commandCode = 1;
  std::int32_t commandType() const override { return commandCode; }
  std::string commandName() const override { return "gain"; }
  ValidationCode checkValidity(PlayerState&) override { return ValidationCode::SUCCESS; }
  void internalProcess(PlayerState& player, MetricsData&) override {
    player.addItem(PlayerState::InventoryType::Default, decorationKind, 1);
  }
};

}  // namespace quav
