#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "model/catalogue/entities/entity_type.h"

namespace quav {

class EntityStatic;
struct GameCraftQueueAdd;
struct GameEntityBuy;

// Something that the shop offers for an island, and what decides where it stands in the list.
struct ShopItem {
  const EntityStatic* entry = nullptr;
  std::shared_ptr<GameEntityBuy> command{};  // that buys it, with its best offer

  bool isWithinReach = true;  // of the player's level
  bool hasSaleTag = false, hasCostumeTag = false;
  // --- of a structure
  bool isAtLimit = false;  // the island has as many as it may
  bool costsDiamonds = false;
  std::int64_t price = 0;  // of the next one
};

// What can be bought for the island that is shown: what the category has for every island, and what this one
// adds. In the order of the list.
std::vector<ShopItem> shopItems(EntityType category);
bool hasShopItems(EntityType category);  // a category that the island has a place for

// Below 0 when the first comes first. It contradicts itself here and there.
int EntitySort(const ShopItem& a, const ShopItem& b);

// What makes a monster's costume, for which the shop has a tag of its own; none where there is nothing to
// say.
std::shared_ptr<GameCraftQueueAdd> costumeOnOffer(const EntityStatic& monster);

}  // namespace quav
