#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "model/player/grid.h"
#include "model/player/inventory.h"

namespace quav {

class Decoration;
class IslandStatic;
class Monster;
class MonsterStatic;

// What stands on an island, as the save has it.
struct EntityArrays {
  void add(const WorldEntity& entity);
  JsonArrayBuilder monsters, structures, decorations;
};

// An island that a player owns, with what stands on its grids. Add and remove entities through the player
// state, which also finds them by their instance ids.
class Island {
 public:
  explicit Island(std::int32_t databaseId);  // without any ground
  Island(int dataFormat, const JsonObject& json);
  JsonObject toJson() const;
  JsonObject toJson(const EntityArrays& entities) const;  // from those that are written already

  // --- ground
  const std::map<std::int32_t, std::shared_ptr<Game::Grid>>& getGrids() const { return grids; }
  std::shared_ptr<Game::Grid> getGridByID(std::int32_t gridId) const;  // none when the island lacks it
  const WorldEntityMap* getGridItems(std::int32_t gridId) const;       // the same
  void addGrid(std::int32_t gridId);  // throws when the island has it, or cannot have it
  void initGrids();                   // every grid that there is, empty
  // With what stands there from the start. The player state does not know these entities yet.
  void addGridPopulated(PlayerState& player, std::int32_t gridId, ServerTime time);
  void addIslandInitial(PlayerState& player, ServerTime time);  // all grids
  void updateExistingGrid(std::shared_ptr<Game::Grid> grid);
  void internalRemoveGrid(std::int32_t gridId);

  // --- entities, by grid and then by instance id
  std::vector<WorldEntityPtr> getInstanceItems() const;
  std::vector<WorldEntityPtr> getItemsInCatalogueOrder() const;    // of the grids, not by their ids
  std::vector<WorldEntityPtr> getSavedItems() const;               // also those on land that is gone
  WorldEntityPtr findInstanceItem(std::int32_t instanceId) const;  // none when it is not here
  void addInstanceItem(const WorldEntityPtr& entity);
  void addInstanceItemAtPosition(const WorldEntityPtr& entity, std::int32_t islandId, std::int32_t gridId,
                                 std::int32_t x, std::int32_t y, bool flip);
  void removeInstanceItem(const WorldEntity& entity);  // throws when the island lacks its grid

  // --- monsters
  // As the save had them: those that came later are not among them.
  const std::vector<std::shared_ptr<Monster>>& GetMonsters() const { return monsters; }
  void UpdateCollectedMonsters(std::int32_t monsterId);
  std::vector<const MonsterStatic*> GetCollectedMonsters() const;  // every kind that ever stood here
  void checkForMissingChromaticRift();

  std::int32_t islandDatabaseId;
  const IslandStatic* staticData = nullptr;  // none when the catalogue lacks it
  bool missingChromaticRift = false;

 private:
  const IslandStatic& definition() const;
  bool canHaveGrid(std::int32_t gridId) const;
  void rebuildLikes();
  template <class T>
  void readEntities(const JsonArray& array, int dataFormat);

  std::map<std::int32_t, std::shared_ptr<Game::Grid>> grids;
  // What the catalogue lacks stays in the save, and comes back with it.
  std::set<std::int32_t> retiredGrids;
  std::vector<WorldEntityPtr> retiredItems;  // that stood there
  std::vector<std::shared_ptr<Monster>> monsters;
  std::vector<std::shared_ptr<Decoration>> decorations;
  Inventory monsterCollection;
};

}  // namespace quav
