#pragma once

#include "model/game/server_command.h"

namespace quav {

class RecipeStatic;

// The teleporter takes a monster to another island. It waits in limbo until its
// time has come and the player lets it out. The first of each pair is how it
// went once, and is still sent by old clients.

class TeleportPrep : public ServerEntityCommand {
 public:
  auto fields() { return std::tie(instanceId, monsterId, islandId); }
  void ownKeys(JsonKeys& json) override {
    json.key("monster", monsterId);
    json.key("island", islandId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  std::int32_t diamondCost(PlayerState& player) override;
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  // What menus show of a trip, as the offer makes it. Nothing for one that
  // nobody can make.
  virtual InventoryEntityList costTeleportPrep(const PlayerState& player) const = 0;
  std::int32_t teleportTime(const PlayerState& player) const;  // in seconds

  std::int32_t monsterId = 0;
  std::int32_t islandId = 0;  // where it goes

 protected:
  virtual const RecipeStatic* teleportRecipe(const PlayerState& player) const = 0;  // none without a way
  virtual ValidationCode mayLeave(const PlayerState& player, const WorldEntity& traveller) const = 0;
  virtual void leave(PlayerState& player, const std::shared_ptr<WorldEntity>& traveller,
                     MetricsData& metrics) const;
};

struct GameTeleportPrep : Command<1210, "teleport_prep", TeleportPrep> {
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override { return costTeleportPrep(player); }
  InventoryEntityList costTeleportPrep(const PlayerState& player) const override;

 protected:
  const RecipeStatic* teleportRecipe(const PlayerState& player) const override;
  ValidationCode mayLeave(const PlayerState& player, const WorldEntity& traveller) const override;
};

// The more genes a monster has, the more its trip costs and yields.
struct GameTeleportPrep2 : Command<1213, "teleport_prep2", TeleportPrep> {
  InventoryEntityList reward(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;  // without the offer
  InventoryEntityList costTeleportPrep(const PlayerState& player) const override;

 protected:
  const RecipeStatic* teleportRecipe(const PlayerState& player) const override;
  ValidationCode mayLeave(const PlayerState& player, const WorldEntity& traveller) const override;
  void leave(PlayerState& player, const std::shared_ptr<WorldEntity>& traveller,
             MetricsData& metrics) const override;
};

// What is missing for a trip as it went once.
struct GameTeleportPrepBuyMissing : Command<1212, "teleport_prep_buy_missing", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, islandId); }
  void ownKeys(JsonKeys& json) override { json.key("island", islandId); }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t islandId = 0;
};

struct GameTeleportCollect : Command<1211, "teleport_collect", ServerEntityCommand> {
  auto fields() { return std::tie(instanceId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("grid", gridId);
    json.key("x", x);
    json.key("y", y);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t gridId = 0;
  std::int32_t x = 0;
  std::int32_t y = 0;
  bool flip = false;
};

struct GameTeleportCollect2 : Command<1214, "teleport_collect2", ServerLocationCommand> {
  auto fields() { return std::tie(instanceId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("entity", instanceId);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;  // fills in an island that is missing
  InventoryEntityList reward(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t instanceId = 0;
  bool flip = false;
};

}  // namespace quav
