#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "commands/framework/command_attributes.h"
#include "commands/framework/command_registry.h"
#include "foundation/json/json_builder_factory.h"
#include "model/player/server_time.h"

namespace quav {

class Clock;
class CouponList;
class Entity;
class EntityStatic;
class Friend;
class GameStaticState;
class GridStatic;
class InventoryEntity;
class Island;
class IslandStatic;
class LeaderboardData;
class LimitedCollectionTimer;
class LootTableStatic;
class Mailbox;
class MetricsData;
class Monster;
class MonsterStatic;
class NewsPaper;
class Offer;
class PlayerMarket;
class PlayerState;
class PlayerStateStatic;
class Quest;
class QuestManagerBase;
class RecipeBookStatic;
class RecipeStatic;
class RNG;
class ServerCommand;
class ServerCommandQueue;
class Structure;
class StructureStatic;
class TimeStampStatic;
class TokenStatic;
class VykServerMasterText;
class WorldEntity;
enum class CouponType : std::int32_t;
enum class ValidationCode : std::int32_t;
struct BreedResults;
struct CaveResults;
struct DeconstructorResults;
struct RiftResults;
struct TeleportResults;

using InventoryEntityList = std::vector<std::shared_ptr<InventoryEntity>>;
using OrderMap = std::map<std::int32_t, std::shared_ptr<Quest>>;

// The game as the shared rules see it: the catalogue, the players, the commands on their way, and the time.
// The client and a server each derive their own from it; rules reach it through GameServerState::Instance().
//
// Its operations stand in one source file for each subject, named after it. Where they name no player, they
// are about the active one.
class GameServerStateBase {
 public:
  static inline const JsonBuilderFactory JsonFactory;
  static constexpr int DATA_FORMAT_VERSION = -1;  // that of data which the client makes itself

  // A request to the game server is an object with a name and its data.
  static constexpr const char* REQUEST_KEY = "request";
  static constexpr const char* REQUEST_DATA_KEY = "data";
  static constexpr const char* REQUEST_SUBMIT_COMMANDS = "submitCommand";
  static constexpr const char* REQUEST_PLAYER_UPDATE = "playerUpdate";
  static constexpr const char* REQUEST_PLAYER_SYNC = "playerSync";
  static constexpr const char* REQUEST_DAILY_QUEST = "dailyQuest";
  static constexpr const char* REQUEST_SESSION_DATA = "session";

  // True but for the moments in which confirmed commands are replayed onto the snapshot. Effects that a
  // player sees run only then. Switch it with ReplayScope, never by hand.
  static inline bool isForFrontEnd = true;

  GameServerStateBase();
  GameServerStateBase(const GameServerStateBase&) = delete;
  virtual ~GameServerStateBase();

  // --- versions, which decide which rules hold
  virtual int getClientVersion() const = 0;
  virtual int getStaticDataVersion() const = 0;
  virtual int getDataFormatVersion() const = 0;
  virtual std::string getClientHash() const { return ""; }
  virtual std::optional<std::string> getPlatform() const { return {}; }

  // --- time
  // The clocks of the device; the system's until set.
  const Clock& clock() const { return *clock_; }
  void setClock(const Clock& clock);
  ServerTime internalNowCalanderTime() const;
  ServerTime internalNowServerTime() const;  // the last time the server told, and what has passed since
  void internalupdateServerSync(ServerTime serverTime);
  void updateFrameTime(ServerTime newTime);
  ServerTime now() const { return currentInternalTime; }  // without the player's shifted clock
  ServerTime internalNow() const { return currentInternalTime; }
  ServerTime getTime() const { return currentFrameTime; }  // what commands are stamped with

  // --- players
  const std::shared_ptr<PlayerState>& getActivePlayer() const { return activePlayer; }
  const std::shared_ptr<PlayerState>& getUIPlayer() const { return uiPlayer; }
  void setPlayer(std::shared_ptr<PlayerState> player);  // as both
  void setUiPlayer(std::shared_ptr<PlayerState> player) { uiPlayer = std::move(player); }
  bool playerIsSet() const { return activePlayer != nullptr; }
  bool isVisiting() const { return activePlayer != uiPlayer; }
  virtual std::int32_t getPlayerLevel() const;
  std::int32_t getPlayerInventoryUsed() const;
  std::int32_t getPlayerInventoryLimit() const { return getPlayerInventoryLimit(*activePlayer); }
  std::int32_t getPlayerInventoryLimit(const PlayerState& player) const;
  static constexpr std::int32_t maxPlayerNameLength = 15;
  static constexpr std::int32_t maxPlayerMessageLength = 35;

  // --- what the player has; none when there is no such thing
  std::shared_ptr<WorldEntity> findItemInstance(std::int32_t instanceId) const;
  std::shared_ptr<WorldEntity> findItemInstanceUIPlayer(std::int32_t instanceId) const;
  std::shared_ptr<Quest> getOrder(std::int32_t orderId) const;
  static std::shared_ptr<Quest> getOrder(const PlayerState& player, std::int32_t orderId);
  std::shared_ptr<Quest> getOrder(const WorldEntity& entity) const;
  std::shared_ptr<Quest> getUIOrder(const WorldEntity& entity) const;
  std::shared_ptr<Quest> getQuest(std::int32_t questId) const;
  std::shared_ptr<Quest> getAchievement(std::int32_t achievementId) const;
  QuestManagerBase& getQuestManager() const { return *questManager; }

  // --- commands
  // Runs a command, takes the token that its offer costs, and raises the player's level. Check it first: it
  // runs whatever `valid` would say.
  MetricsData& processGameCommand(ServerCommand& command);
  virtual void processCommandQueue(ServerCommandQueue& queue);  // skips what this client does not know
  bool isCommandInFlight(const ServerCommand& command) const;   // this very object
  std::int32_t outstandingCommands() const;                     // that the server has not confirmed
  virtual void checkPlayerLevel();
  std::int32_t xpToLevel() const;  // what it takes to leave the current level
  static std::int32_t maxPlayerLevel();
  std::shared_ptr<ServerCommand> internalCreateCommand(const JsonObject& json) const {
    return commandClasses.create(json);
  }
  // How they are gathered, where they do not say otherwise.
  const CommandAttributes& getDefaultAttributes() const { return currentDefaultAttributes; }
  virtual void internalSetDefaultAttributes(const CommandAttributes& attributes) {
    currentDefaultAttributes = attributes;
  }

  // --- the confirmed snapshot and the saved engine state
  virtual JsonObjectBuilder toJsonBuilder() const;
  JsonObject toJson() const { return toJsonBuilder().build(); }
  // Goes on from {"state": engine state, "playerData": player}, with all commands that the server has not
  // confirmed run again; or, from an object over nothing, makes a new player. When it throws, the game is as
  // it was.
  virtual void fromJson(int dataFormat, const JsonObject& json);
  void resetPlayerState(int dataFormat, const JsonObject& json);
  void resetPlayerState(std::shared_ptr<PlayerState> stateData);
  // What the server has confirmed, and then what it has added, becomes part of the snapshot. When that
  // throws, the snapshot is as it was: ask the server for a player.
  void replayOntoSnapshot(const std::vector<JsonObject>& batches);
  void startNextSession(std::string sessionId, std::int32_t sessionIndex);
  JsonObject expectedServerState() const;

  // --- new players
  virtual void setupServerStateForNewPlayer(const std::shared_ptr<PlayerState>& player);
  void createInitialGrid(PlayerState& player, Island& island, const IslandStatic& islandStatic,
                         const GridStatic& grid, ServerTime when);
  void registerDynamicQuests(PlayerState& player, const OrderMap& quests);
  static std::int32_t newHatcherySlotCount(std::int32_t currentSlotCount, std::int32_t playerLevel);
  static std::int32_t startingMarketSlots();
  static std::int32_t maxMarketSlots();
  static std::int32_t maxMonsterLevel();
  // Brings saved quests in line with the current catalogue; true when that changed anything.
  bool validateAchievements(const std::shared_ptr<PlayerState>& player);
  bool validateQuests(const std::shared_ptr<PlayerState>& player, ServerTime when);

  // --- the catalogue
  GameStaticState* getStaticData() const { return staticData.get(); }
  static const PlayerStateStatic* tuning();  // none without a catalogue

  // --- the definitions that play fixed roles; 0 or none without a catalogue
  static std::int32_t CoinsID();
  static std::int32_t DiamondsID();
  static std::int32_t AdCoinID();
  static std::int32_t XPID();
  static std::int32_t SpinnerStepID();
  static std::int32_t SpinnerSpinID();
  static const IslandStatic* coreIsland();
  static const IslandStatic* limboIsland();  // where stored and travelling entities are
  static const IslandStatic* zodiacIsland();
  static const IslandStatic* island(std::int32_t islandId);
  static std::int32_t coreIslandId();
  static bool isCoins(const InventoryEntity& item);
  static bool isDiamonds(const InventoryEntity& item);
  static bool isXP(const InventoryEntity& item);
  static bool isAdCoin(const InventoryEntity& item);
  static bool isGene(const InventoryEntity& item);
  static bool isBoat(const Entity& entity);
  static bool isCastle(const Entity& entity);
  static bool isCave(const Entity& entity);
  static bool isWishingWell(const Entity& entity);
  static bool isRift(const Entity& entity);
  static bool isDeconstructor(const Entity& entity);
  static bool isTeleporter(const Entity& entity);
  static bool isWhirlPool(const Entity& entity);
  static bool isHatchery(const Entity& entity);
  static bool isCrystalSpawner(const Entity& entity);

  // --- coupons, which are offers
  virtual const Offer* getCoupon(int couponId) const = 0;
  // None without a coupon list.
  const std::map<std::int32_t, std::shared_ptr<Offer>>* getCoupons() const;
  const std::map<std::int32_t, std::shared_ptr<TokenStatic>>* getTokens() const;
  const std::map<std::int32_t, std::shared_ptr<TimeStampStatic>>* getTimeStamps() const;
  std::int32_t getCouponsVersionId() const;
  std::int32_t getMTFTimestamp() const;  // of the server's texts
  static const Offer* defaultOffer();
  std::vector<const Offer*> findOffers(const ServerCommand& command) const;  // that hold for it, by id
  // The one that would be lost first; the default one when there is none.
  const Offer* findBestOffer(const ServerCommand& command, bool preferTokens) const;
  const Offer* findStrongestOffer(const ServerCommand& command, CouponType type, bool preferTokens) const;
  static InventoryEntityList rewardApplyCoupon(const InventoryEntityList& rewards, const Offer* coupon);

  // --- what the player has placed
  std::vector<std::shared_ptr<WorldEntity>> findEntities(const EntityStatic& entry,
                                                         std::int32_t islandId) const;
  std::vector<std::shared_ptr<WorldEntity>> findAllEntitiesByStatic(const EntityStatic& entry) const;
  std::int32_t countEntities(const EntityStatic& entry, std::int32_t islandId) const;
  std::int32_t countEntities(const EntityStatic& entry) const;  // everywhere
  static std::vector<std::shared_ptr<Monster>> getPlayerMonsters(const PlayerState& player,
                                                                 std::int32_t islandId);
  static std::vector<const EntityStatic*> getDecorations(const PlayerState& player, std::int32_t islandId);
  bool inStorage(std::int32_t instanceId) const;  // also when there is no such entity
  static bool IsLastMonsterOnCoreIsland(const PlayerState& player, const WorldEntity& entity);

  // --- beds
  std::int32_t bedCount(std::int32_t islandId) const;
  std::int32_t storageBedCount(std::int32_t islandId) const;
  std::int32_t usedBeds(std::int32_t islandId) const;
  std::int32_t usedStorageBeds(std::int32_t islandId) const;
  std::int32_t usedBedsAndStorage(std::int32_t islandId) const {
    return usedStorageBeds(islandId) + usedBeds(islandId);
  }

  // --- placing. A code other than SUCCESS says why not.
  bool IsGridUnlocked(std::int32_t islandId, std::int32_t gridId) const;  // to whom the screens show
  static bool IsGridUnlocked(const PlayerState& player, std::int32_t islandId, std::int32_t gridId);
  bool isRiftUnlocked() const;
  ValidationCode HasEnoughInventorySpace(const PlayerState& player, const InventoryEntityList& items) const;
  ValidationCode HasEnoughBed(const EntityStatic* entry,
                              std::int32_t islandId) const;  // only the core island's end
  ValidationCode canMoveItem(std::int32_t instanceId, std::int32_t islandId, std::int32_t gridId,
                             std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height,
                             bool flip) const;
  ValidationCode canMoveItem(const WorldEntity* entity, std::int32_t islandId, std::int32_t gridId,
                             std::int32_t x, std::int32_t y, bool flip) const;
  ValidationCode IsEntityValidOnIsland(const EntityStatic* entry, std::int32_t islandId) const;
  ValidationCode canPlaceItem(const EntityStatic* entry, std::int32_t islandId, std::int32_t gridId,
                              std::int32_t x, std::int32_t y, bool flip) const;

  // --- making entities. A structure draws the seed of its queue.
  static std::shared_ptr<WorldEntity> createEntityInstanceFromStatic(const EntityStatic& entry, RNG& rng,
                                                                     std::int32_t instanceId);
  // One that comes into the player's world: a monster with its order, a structure as it was.
  std::shared_ptr<WorldEntity> improvedCreateEntityInstanceFromStatic(PlayerState& player,
                                                                      const EntityStatic& entry,
                                                                      std::int32_t flags, std::int32_t level,
                                                                      std::int32_t slots);

  // --- finding recipes; none when nothing matches
  const RecipeStatic* findHarvestRecipe(const WorldEntity& structure,
                                        const std::vector<const WorldEntity*>& entities) const;
  const RecipeStatic* findBreedRecipe(const WorldEntity& structure, const WorldEntity* first,
                                      const WorldEntity* second) const;
  static const RecipeStatic* findFertilizeRecipe(const RecipeBookStatic& book, std::int32_t breedingResult);
  static const RecipeStatic* findRecipe(const RecipeBookStatic& book, std::int32_t resultId);
  static const RecipeStatic* findMonsterRecipe(std::int32_t monsterId);  // that hatches it
  static const RecipeStatic* findCostumeRecipe(std::int32_t costumeId);
  bool recipeLocked(const RecipeStatic& recipe) const;
  static const RecipeStatic* findWhirlPool(const WorldEntity& structure, const EntityStatic& first,
                                           const EntityStatic& second);
  static const RecipeStatic* findCaveRecipe(const WorldEntity& structure, const WorldEntity& monster);
  static const RecipeStatic* findRiftRecipe(const StructureStatic* structure, std::int32_t monsterId);
  static const RecipeStatic* findRiftRecipe(const WorldEntity& structure, const WorldEntity& monster);
  static const LootTableStatic* findRiftLootTable(const RecipeStatic* recipe);  // the first among its rewards
  static const MonsterStatic* findRiftMonster(const RecipeStatic& recipe);
  static std::shared_ptr<InventoryEntity> findRiftFragment(const RecipeStatic& recipe);
  static const RecipeStatic* findRiftFailRecipe(const LootTableStatic& monsters);
  // This very entry, not an equal one.
  static const RecipeStatic* findWishingWellRecipe(const WorldEntity& structure, const InventoryEntity& item);
  static const RecipeStatic* findDeconstructorRecipe(const WorldEntity& structure,
                                                     const InventoryEntity& item) {
    return findWishingWellRecipe(structure, item);
  }

  // --- what the work of special structures is about, and what it yields
  TeleportResults resultsTeleportCollect(const Structure& structure) const;
  std::optional<CaveResults> resultsCaveCollect(const Structure& cave) const;  // none for another structure
  RiftResults resultsRiftCollect(const Structure& rift) const;
  BreedResults resultsBreedCollect(const Structure& structure) const;
  // The caller writes it back when it has changed it.
  static LimitedCollectionTimer resultsCrystalSpawner(Structure& structure, const PlayerState& player,
                                                      ServerTime when);
  // A preview draws from a copy of the queue's generator, and so comes true.
  DeconstructorResults deconstructorCollect(Structure& structure, bool useRealRng) const;
  DeconstructorResults deconstructorPreview(const Structure& structure, const RecipeStatic* recipe) const;

  // --- what things are worth
  std::int32_t entityDiamondCost(const PlayerState& player, const EntityStatic& entry,
                                 std::int64_t missingCount, std::int32_t islandId) const;
  std::int32_t entityDiamondCost(const EntityStatic& entry, std::int64_t missingCount) const;
  static std::int64_t GetItemBaseCostForMonster(std::int32_t id, std::int32_t islandId);
  static std::int32_t GetItemBaseXPForMonster(std::int64_t cost);
  static std::int32_t GetItemBaseCoinForMonster(std::int64_t cost);
  static std::int32_t GetItemBaseXPForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId);
  static std::int32_t GetItemBaseCoinForMonster(std::int32_t id, std::int32_t count, std::int32_t islandId);
  // One entry of coins; none without an order, whose start is that of the production.
  InventoryEntityList coinsEarned(const Monster& monster, ServerTime when) const;

  // --- hooks; nobody listens here
  virtual void saveScheduleData() {}
  virtual void debugPrintWarningCommand(std::string_view /*text*/) const {}
  virtual void SendMetricEvent(std::string_view /*name*/,
                               const std::map<std::string, std::string>& /*data*/) {}

  ServerTime currentFrameTime, currentInternalTime;
  std::shared_ptr<GameStaticState> staticData;
  std::shared_ptr<CouponList> couponList;
  std::shared_ptr<VykServerMasterText> serverMTF;
  CommandRegistry commandClasses;

  std::shared_ptr<PlayerState>
      activePlayer;                       // on whom commands act: who signed in, or the snapshot in a replay
  std::shared_ptr<PlayerState> uiPlayer;  // whom the screens show: who signed in, or a friend
  std::shared_ptr<PlayerState> lastSaveSnapshot;       // as the server has last confirmed it
  std::shared_ptr<ServerCommandQueue> currentQueue;    // commands that have not been sent
  std::shared_ptr<ServerCommandQueue> lastSavedQueue;  // those sent and not yet confirmed, or none
  std::string currentSessionId;
  std::int32_t currentSessionIndex = 0;
  std::int32_t currentSequenceIndex = 0;  // of the next batch

  // What menus have last shown.
  std::shared_ptr<PlayerMarket> lastViewedMarket;
  std::shared_ptr<NewsPaper> lastViewedPaper;
  std::shared_ptr<Mailbox> lastViewedMailList;
  std::map<std::string, std::shared_ptr<Friend>> lastViewedFriendsList;
  std::shared_ptr<LeaderboardData> lastViewedShippingLeaderboard, lastViewedAssistLeaderboard,
      lastViewedMonthlyShippingLeaderboard, lastViewedMonthlyAssistLeaderboard;
  ServerTime lastLeaderboardRefresh;

 protected:
  // Runs the command's own part on the active player.
  virtual MetricsData& processGameCommandInternal(ServerCommand& command) = 0;

 private:
  void runAgain(ServerCommandQueue& queue);
  void consumeToken(const ServerCommand& command);
  DeconstructorResults deconstruct(const RecipeStatic* recipe, RNG& rng) const;

  const Clock* clock_;
  ServerTime lastSyncedServerTime, lastSyncedClientTime;
  std::unique_ptr<QuestManagerBase> questManager;
  CommandAttributes currentDefaultAttributes;
};

}  // namespace quav
