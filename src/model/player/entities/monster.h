#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/player/entities/event_timer.h"
#include "model/player/entities/world_entity.h"

namespace quav {

class MonsterStatic;

// A monster that the player owns. It grows with experience, earns coins, and is happier near what it likes.
class Monster final : public WorldEntity {
 public:
  using WorldEntity::WorldEntity;
  void jsonKeys(JsonKeys& json) override;

  // None when the catalogue has no such monster any more.
  const MonsterStatic* getMonsterStatic() const;
  const EntityStatic* OriginalMonster() const;     // of which its kind is a variant; none for most
  std::int32_t OriginalMonsterDatabaseId() const;  // its own kind, unless that is a variant

  // --- experience
  std::int32_t getLevel() const override { return level; }
  void setLevel(std::int32_t newLevel) override { level = static_cast<std::uint8_t>(newLevel); }
  std::int32_t nextLevel() const;  // what it takes to pass the current one
  bool isMaxLevel() const;
  void addXp(PlayerState& player, std::int32_t amount);
  void upgradeToLevel(PlayerState& player, std::int32_t newLevel);  // at most to the highest

  // --- favourites; for a while the mark cannot be taken away again
  void favoriteMonster(bool favorite = true) { setFavorite(favorite); }

  // --- costume
  const EntityStatic* CostumeUnlockRequirement() const;  // the item that unlocks it, or none
  bool getCostumeUnlocked() const { return costume != 0; }
  void unlockCostume() { costume = 1; }

  // --- likes: catalogue ids, once for each liked thing that is near
  bool likes(std::int32_t databaseId) const;
  void addLikedItem(std::int32_t databaseId) { currentLikes.push_back(databaseId); }
  void removeLikedItem(std::int32_t databaseId);
  std::int32_t likedItemCount(std::int32_t databaseId) const;
  std::int32_t uniqueLikes() const;

  // --- coins that wait to be collected
  void cacheCoins(std::int32_t amount);
  void ResetCoinProduction(ServerTime time);
  void reset(PlayerState& player, ServerTime time) override;

  std::string name;
  std::int32_t xp = 0;  // since the current level began
  std::optional<EventTimer> favoriteLockout;
  bool costumeEquipped = false;
  std::int32_t cachedCoins = 0;

 private:
  std::uint8_t level = 1;
  std::uint8_t costume = 0;
  std::vector<std::int32_t> currentLikes;
};

using MonsterPtr = std::shared_ptr<Monster>;

}  // namespace quav
