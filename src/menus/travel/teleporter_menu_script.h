#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "ui/core/menu_script.h"

namespace quav {

class IslandStatic;
class Layout;
class Monster;
class ScrollView;
class TeleportIslandEntry;
class TeleportMonsterEntry;
class Template;
class TutorialSet;
struct GameTeleportPrep2;

// The player chooses an island, and drags who shall go there onto the teleporter. The target is the
// teleporter's view.
class TeleporterMenuScript final : public MenuScript {
 public:
  static void describe(TypeBuilder<TeleporterMenuScript>& type);
  void Init() override;

  void JumpTo(std::int32_t islandId,
              std::int32_t monsterId = -1);  // chooses the island, and shows the monster

  // --- for whoever teaches the player; none when there is none
  TeleportIslandEntry* NearestIsland() const;    // to which somebody can go now
  TeleportMonsterEntry* FirstTraveller() const;  // that can go to the chosen island
  void PrepareForTeleportTutorial();             // nothing leads away to the help about an island

 protected:
  void Pop() override;

 private:
  using Monsters = std::vector<std::shared_ptr<Monster>>;

  void fillIslands();
  Routine<> choose(Ref<TeleportIslandEntry> entry, std::int32_t monsterId);
  Routine<> fillMonsters(const IslandStatic& island, Monsters candidates, std::int32_t monsterId);
  std::int32_t teleporterId() const;

  void dropped(TeleportMonsterEntry& entry);
  void tapped(TeleportMonsterEntry& entry);
  Routine<> send(Ref<TeleportMonsterEntry> entry);
  Routine<bool> askAndPay(std::shared_ptr<GameTeleportPrep2> command, const Monster& monster,
                          const IslandStatic& island);
  Routine<bool> buyMissing(std::shared_ptr<GameTeleportPrep2> command);
  void depart(const Monster& monster, const IslandStatic& island);

  std::shared_ptr<Template> islandEntryTemplate_, monsterEntryTemplate_;
  std::shared_ptr<TutorialSet> teleportTutorialSet_;
  Ref<Layout> islandGrid_, monsterGrid_;
  Ref<ScrollView> monsterScrollView_;
  Ref<SceneObject> reparentTarget_;                                 // of what is being dragged
  Ref<SceneObject> hint_;                                           // until an island is chosen
  Ref<SceneObject> dragHint_;                                       // while somebody in the list can go
  std::map<std::int32_t, Ref<TeleportIslandEntry>> islandEntries_;  // by island
  Ref<TeleportIslandEntry> selectedIslandEntry_;
  RoutineHandle filling_, trip_;
};

}  // namespace quav
