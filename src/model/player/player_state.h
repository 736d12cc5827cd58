#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "model/catalogue/command_xp_enum.h"
#include "model/player/ad_segment_data.h"
#include "model/player/entities/hidden_object_state.h"
#include "model/player/entities/storage_meta.h"
#include "model/player/entities/world_entity.h"
#include "model/player/inventory.h"
#include "model/player/player_info.h"
#include "model/player/spinner_board_progress.h"
#include "model/player/voter_box.h"
#include "model/rng.h"

namespace quav {

class Friend;
class Island;
class Mailbox;
class Monster;
class MonsterStatic;
class PlayerMarket;
class Quest;
class RecipeStatic;
class Structure;
class TokenBox;

using QuestPtr = std::shared_ptr<Quest>;
using OrderMap = std::map<std::int32_t, QuestPtr>;

// One player's saved game. Commands change it only through the operations here, which keep the islands'
// grids, the index of entities and the storage in agreement. They stand in one source file for each subject:
// this one's namesake, player_json, player_placement and player_items.
class PlayerState {
 public:
  enum class InventoryType { Default = 0, Escrow = 1 };  // escrow waits until the player collects it
  static constexpr std::int32_t CONSECUTIVE_DAYS_RESTART = 5;

  PlayerState();  // a new player: with the catalogue's starting items and islands, whose grids come later
  PlayerState(int dataFormat, const JsonObject& json);
  PlayerState(const PlayerState&) = delete;
  PlayerState& operator=(PlayerState&&) = default;
  ~PlayerState();
  std::shared_ptr<PlayerState> deepCopy() const;

  // --- JSON: everything, what a visiting friend gets, and the pieces that save files hold one by one
  JsonObject toJson() const;
  JsonObject toVisitJson() const;
  JsonObject islandsToJson() const;
  JsonObject questToJson() const;
  JsonObject playerInfoToJson() const { return info.toJson(true); }
  JsonObject inventoryToJson() const;
  JsonObject spinnersToJson() const { return spinnerData.toJson(); }
  JsonObject testerToJson() const;
  JsonObject AdSegmentDataToJson() const { return adData.toJson(); }
  JsonObject voterBoxToJson() const;
  JsonObject marketToJson() const;
  JsonObject mailboxToJson() const;
  JsonObject tokenBoxToJson() const;

  // --- ids
  std::int32_t generateInstanceId();     // unique among all that was ever placed
  std::int32_t generateQuestId();        // odd and negative, but for old saves
  std::int32_t generateServerQuestId();  // even and negative

  // --- islands
  bool hasIsland(std::int32_t islandId) const { return islandMap.contains(islandId); }
  bool hasGrid(std::int32_t islandId, std::int32_t gridId) const;
  std::shared_ptr<Island> getIslandByID(std::int32_t islandId) const;  // limbo when the player lacks it
  std::shared_ptr<Island> limbo() const;                               // where stored entities lie
  std::vector<std::shared_ptr<Island>> getIslands() const;             // by id
  void addIslandDirectly(std::shared_ptr<Island> island);              // throws when there is one with its id
  std::shared_ptr<Island> addIslandGridless(std::int32_t islandId);    // the same
  void addIslandPopulated(std::int32_t islandId, ServerTime when);     // the same
  void addGridPopulated(std::int32_t islandId, std::int32_t gridId, ServerTime when);
  void removeGrid(std::int32_t islandId, std::int32_t gridId);  // what stands on it is gone
  void fillEntityMap(const Island& island);  // after something was put on it without the player's knowledge
  std::vector<const MonsterStatic*> getCollectedMonsters(std::int32_t islandId) const;

  // --- placed entities
  std::vector<WorldEntityPtr> getInstanceItems() const;  // by island, grid and instance id
  std::vector<WorldEntityPtr> getIslandItems(std::int32_t islandId) const;
  const WorldEntityMap* getGridItems(std::int32_t islandId,
                                     std::int32_t gridId) const;   // none without the grid
  WorldEntityPtr findItemInstance(std::int32_t instanceId) const;  // none when there is none
  WorldEntityPtr findGridItem(std::int32_t islandId, std::int32_t gridId, std::int32_t x,
                              std::int32_t y) const;
  WorldEntityPtr findEntity(std::int32_t islandId, std::int32_t entityStaticId) const;
  void addInstanceItem(const WorldEntityPtr& entity);  // throws when there is one with its id
  void removeInstanceItem(const WorldEntityPtr& entity);
  void moveItem(const WorldEntityPtr& entity, std::int32_t islandId, std::int32_t gridId, std::int32_t x,
                std::int32_t y, bool flip);
  void destroyInstanceItem(const WorldEntityPtr& entity);  // its orders go too

  // --- particular structures, none when there is none
  std::shared_ptr<Structure> findHatchery() const;
  std::shared_ptr<Structure> findTeleporter() const;
  bool findRift(std::int32_t islandId, std::int32_t& riftId) const;  // its instance id, or -1
  std::vector<std::int32_t> findRifts() const;
  std::int32_t getPlayerInventoryLimit(std::int32_t islandId, std::int32_t vaultId) const;

  // --- storage, where entities wait off the islands
  const std::map<std::int32_t, StorageMeta>& getStorageItems() const { return storage; }  // by instance id
  const StorageMeta* getStorageItem(std::int32_t instanceId) const;  // none when it is not there
  bool inStorage(const WorldEntity& entity) const { return getStorageItem(entity.instanceId); }
  void placeInStorage(const WorldEntityPtr& entity);  // throws when it is there
  void removeFromStorage(const WorldEntityPtr& entity, std::int32_t islandId, std::int32_t gridId,
                         std::int32_t x, std::int32_t y, bool flip);
  std::vector<WorldEntityPtr> getStorageItems(EntityType type, std::int32_t originalIslandId) const;
  // With 0 those from everywhere.
  std::vector<std::shared_ptr<Monster>> getStorageMonsters(std::int32_t originalIslandId) const;

  // --- items. Quests hear of gains and losses before the count changes. Counts may fall below 0: check
  // first.
  Inventory& getInventory(InventoryType which) {
    return which == InventoryType::Escrow ? inventoryEscrow : inventory;
  }
  void addItem(InventoryType which, std::int32_t itemId, std::int64_t count);
  void addItem(InventoryType which, const InventoryEntity& entry);  // the lower 32 bits of its count
  void addItems(InventoryType which, const InventoryEntityList& entries);
  void removeItem(InventoryType which, const InventoryEntity& entry);
  void removeItems(InventoryType which, const InventoryEntityList& entries);
  void refundItem(InventoryType which, const InventoryEntity& entry);  // quests do not hear of it
  void addPiggybank(CommandXPEnum commandType,
                    std::int32_t count);              // what the catalogue gives for such a command
  void updateRecipeList(const RecipeStatic& recipe);  // from now on the player knows it
  void updateRecipeList(std::int32_t monsterId);      // the recipe that breeds it

  // --- orders and quests
  void addOrder(std::int32_t key, QuestPtr quest) { orderMap[key] = std::move(quest); }
  void removeOrder(std::int32_t key) { orderMap.erase(key); }
  QuestPtr getQuest(std::int32_t questId) const;  // by its definition; none when it is not active
  QuestPtr getAchievement(std::int32_t achievementId) const;

  // --- friends, by user id
  void addFriend(std::shared_ptr<Friend> newFriend);  // unless there is one with the same id
  void removeFriend(const std::string& userId) { friendMap.erase(userId); }

  // --- favourite monsters
  void favoriteMonster(WorldEntity* entity, bool favorite) const;  // nothing unless it is a monster
  std::vector<std::shared_ptr<Monster>> getFavoriteMonsters() const;
  // Instance ids of monsters to mark, for as many as the castle allows once `removedFavorites` are unmarked.
  std::vector<std::int32_t> selectRandomFavoriteMonsters(const std::vector<std::int32_t>& removedFavorites);

  // --- bonus boards and the daily spin
  // None without progress.
  std::shared_ptr<SpinnerBoardProgress> getBoardProgress(std::int32_t boardId) const;
  std::shared_ptr<SpinnerBoardProgress> getActiveBoardProgress() const {
    return getBoardProgress(spinnerData.dailyBoardId);
  }
  void registerActiveBoard(std::shared_ptr<SpinnerBoardProgress> newBoard);
  ServerTime getNextDailySpin() const { return spinnerData.lastDailySpin.nextDay(); }
  std::int32_t getConsecutiveDays(ServerTime when) const;  // 0 when the streak is broken or full

  // --- tokens
  std::int32_t tokenCollectTimerId() const;
  ServerTime latestTokenCollected() const;
  void setLatestTokenCollected(ServerTime time);

  PlayerInfo info;
  Inventory inventory, inventoryEscrow;
  OrderMap orderMap;  // by the entity that has it, or by an id of their own
  std::vector<QuestPtr> activeAchievements, activeQuests;
  std::vector<std::int32_t> completedQuests, collectedQuests;  // by their definitions' ids
  std::map<std::string, std::shared_ptr<Friend>> friendMap;    // by user id
  std::shared_ptr<PlayerMarket> market;
  std::shared_ptr<Mailbox> mailbox;
  std::shared_ptr<TokenBox> tokenBox;  // of tokens that wait to be collected
  VoterBox voterBox;
  AdSegmentData adData;
  SpinnerBoardProgressHeader spinnerData;

  std::int32_t questIdCounter = -1;
  std::int32_t serverQuestIdCounter = 0;
  std::optional<RNG> questRNG;   // for quests, orders and favourites
  std::optional<RNG> serverRNG;  // for draws that belong to the server
  RNG myGlobalRNG;               // for everything else

  std::int32_t cheatTime = 0;   // by which a tester's clock is ahead, in seconds
  std::int64_t activeTime = 0;  // seconds of play before this session
  ServerTime testerAccountCreation;
  ServerTime sessionStart;  // when this object was made, and the play time began that `activeTime` lacks
  ServerTime latestPaper;   // when the market newspaper came; not saved

  HiddenObjectState hiddenObjectState;  // not saved

  std::map<std::int32_t, JsonObject> retiredIslands;  // that the catalogue lacks, as the save had them

  std::int32_t mostRecentLevel = 0;  // when this object was read
  bool mayLackLikes = true;          // until somebody has looked for monsters that have yet to find theirs
  bool mayLackLand = true;           // until somebody has looked for what its level opens
  bool accountDeleted = false;

 private:
  explicit PlayerState(ServerTime now);

  void addPublicDataToJson(JsonObjectBuilder& json) const;
  void addPrivateDataToJson(JsonObjectBuilder& json) const;
  JsonObject storageToJson() const;
  void inventoryFromJson(int dataFormat, const JsonObject& json);
  void storageFromJson(int dataFormat, const JsonObject& json);
  void testerFromJson(const JsonObject& json);
  void islandsFromJson(int dataFormat, const JsonObject& json);
  void questsFromJson(int dataFormat, const JsonObject& json);
  void recordStoredMonsters();

  void raiseItemEvent(std::int32_t itemId, std::int32_t count);
  std::vector<std::shared_ptr<Monster>> storedMonsters() const;

  std::int32_t instanceIdCounter = 0;
  std::map<std::int32_t, std::shared_ptr<Island>> islandMap;
  WorldEntityMap worldEntityMap;  // everything on the islands, limbo included
  std::map<std::int32_t, StorageMeta> storage;
};

}  // namespace quav
