#pragma once

#include "model/game/server_command.h"

namespace quav {

class EntityStatic;
class Monster;

// Something new comes to an island: a monster, a structure or a decoration. What the player has in stock
// costs one of itself.
struct GameEntityBuy : Command<1100, "entity_buy", ServerLocationCommand> {
  auto fields() { return std::tie(databaseId, islandId, gridId, x, y, flip); }
  void ownKeys(JsonKeys& json) override {
    json.key("item", databaseId);
    json.key("flip", flip);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  InventoryEntityList cost(PlayerState& player) override { return costWithStorage(player, true); }
  InventoryEntityList missingItems(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;
  std::vector<std::int32_t> getTargetEntityIDs() const override { return {databaseId}; }
  std::int32_t getTargetIslandId() const override { return islandId; }

  // What the next copy costs, with or without a look at the stock.
  InventoryEntityList costWithStorage(const PlayerState& player, bool useStock) const;
  static InventoryEntityList buyCost(const PlayerState& player, const EntityStatic& entry,
                                     std::int32_t islandId, bool useStock);  // before any offer

  std::int32_t databaseId = 0;
  bool flip = false;

 private:
  std::int64_t pay(PlayerState& player, const EntityStatic& entry, const InventoryEntityList& price) const;
  std::shared_ptr<Monster> hatch(PlayerState& player, const EntityStatic& entry) const;
};

// The server gives the player what is missing for something new, free of charge.
struct GameEntityBuyMissing : Command<1108, "entity_buy_missing"> {
  auto fields() { return std::tie(databaseId, islandId); }
  void ownKeys(JsonKeys& json) override {
    json.key("item", databaseId);
    json.key("island", islandId);
  }
  ValidationCode checkValidity(PlayerState& player) override;
  void internalProcess(PlayerState& player, MetricsData& metrics) override;

  std::int32_t databaseId = 0;
  std::int32_t islandId = 0;
};

}  // namespace quav
