#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "model/player/player_state.h"

namespace quav {

class GridStatic;
class InitialEntityPlacement;
struct UpgradeAndRepair;

// Brings a save of an older catalogue up to date: one repair after another, each for the saves that it
// concerns. True when that changed the save. A repair that fails throws, and then nothing has changed. The
// caller records the new versions, or the next time it all runs again.
bool updateStaticDataVersion(const std::shared_ptr<PlayerState>& player, ServerTime when,
                             std::int32_t targetClientVersion, std::int32_t targetStaticDataVersion);

// Gives a player of an older catalogue what has been added to land that they have already. The repair then
// sees to its orders.
void addNewPlacements(const std::shared_ptr<PlayerState>& player, ServerTime when);

// One run over one save. The steps stand in a source file for each subject.
class SaveRepair {
 public:
  SaveRepair(PlayerState& player, ServerTime when, std::int32_t targetClientVersion,
             std::int32_t targetVersion)
      : player(player),
        when(when),
        targetClientVersion(targetClientVersion),
        from(player.info.staticDataVersion),
        to(targetVersion) {}
  bool run();
  void addNewPlacements();

 private:
  bool concerns(const UpgradeAndRepair& repair) const;
  void log(std::string_view what) const;

  // --- islands
  void remapCastleLevels();
  void reattachIslands();
  void handOutZodiacIsland();
  void replaceAirships();
  void rescueFromGrid(std::int32_t islandId, std::int32_t gridId);

  // --- everything that is placed
  struct Duplicates;
  void sweepEntities();
  void repairVolume(WorldEntity& entity);
  void repairStructure(Structure& structure);
  void repairMonster(Monster& monster);
  void replaceOrders(const OrderMap& orders);
  void findDuplicate(const WorldEntityPtr& entity, Duplicates& duplicates);

  // --- quests, tutorials, the market, the daily spin
  void splitQuestIds();
  void removeStrayOrders();
  void resetMarketSize();
  void handOutFavorites();
  void finishTeleporterTutorial();
  void moveTokenOntoBoard();
  void payOutStreak();
  void cutStreak();
  void finishDiceTutorial();
  void raiseHatcherySlots();
  void restoreAchievements();
  void finishQuest(std::int32_t questId);

  // --- what the catalogue has gained
  std::vector<std::shared_ptr<Island>> outerIslands() const;
  void addMissingGridsAndRifts();
  void addMissingGrids();
  void addWishingWell();
  void addDeconstructor();
  void addGrid(const Island& island, std::int32_t gridId);
  void rebuildGrid(Island& island, const GridStatic& definition, bool isCentred);
  void addStructure(const EntityStatic& entry, const Island& island, const GridStatic& grid,
                    const InitialEntityPlacement& placement);

  PlayerState& player;
  const ServerTime when;
  const std::int32_t targetClientVersion;
  const std::int32_t from, to;  // static-data versions
  bool changed = false;
  std::shared_ptr<Structure> teleporter;  // that the sweep has met last
};

}  // namespace quav
