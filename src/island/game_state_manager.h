#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "base/event.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"
#include "island/arrivals.h"

namespace quav {

class Grid;
class IslandDataContainer;

// Loads and unloads what the player looks at: an island with its camera and its song, or the star chart. One
// for each start of the game.
class GameStateManager : public Tracked {
 public:
  static GameStateManager& Instance();  // made on first use
  static void Destroy();                // forgets it
  ~GameStateManager();

  // --- what is shown
  Ref<Grid> grid;  // of the island; none before the first one and over the star chart
  Ref<SceneObject> activeSceneRoot, currentIslandInstance, islandCamera;
  const std::shared_ptr<const IslandDataContainer>& GetCurrentIsland() const { return currentIsland_; }
  std::int32_t GetCurrentIslandId() const;  // -1 for none

  bool showNewMailNotification = true;  // until the player has been told of mail

  // --- loading; one island at a time. Id 0 is the core island
  RoutineHandle LoadIsland(std::int32_t islandId, bool showContextAfter);
  Routine<> LoadIslandCo(std::int32_t islandId, bool showContextAfter);
  // Begins to read its pictures, which takes longest of all; for whoever knows early where the player goes.
  void PrepareIsland(std::int32_t islandId);
  Routine<> LoadBase();  // the HUD, before the first island
  void LoadZodiacCharts(std::function<void()> whenCovered = {});
  bool isComing() const;  // what it loads cannot be seen yet
  void UnLoad();
  bool isLoading() const { return load_.running(); }
  // Whoever takes the player elsewhere says so, and when they are there.
  bool isTransitingIslands() const { return isTransitingIslands_; }
  void setTransitingIslands(bool isTransiting);
  Event<> OnIslandLoadBegin, IslandLoadComplete;
  Arrivals arrivals;

  // --- when the player is another object than before
  void SyncPlayerState();
  void SyncUI(bool tweenXp);
  Event<> PlayerStateSynced;

 private:
  Routine<> startSong(Ref<Grid> island);
  Routine<> loadStarChart();
  void tellOfMail();

  std::shared_ptr<const IslandDataContainer> currentIsland_;
  bool isTransitingIslands_ = false;
  RoutineHandle load_;
};

}  // namespace quav
