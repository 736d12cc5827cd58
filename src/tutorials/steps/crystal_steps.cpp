// Crystals lie about, and a tap collects them.

#include <algorithm>

#include "client/game_server_state.h"
#include "commands/exploring/hidden_objects.h"
#include "island/entities/ui_hidden_object.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/structures/ui_crystal_spawner.h"
#include "model/catalogue/entities/hidden_object_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/hidden_object_state.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"

namespace quav {
namespace {

std::vector<UIHiddenObject*> crystals() {
  const Grid* grid = GameStateManager::Instance().grid.get();
  return grid ? grid->all<UIHiddenObject>() : std::vector<UIHiddenObject*>();
}

// Some lie there, though their views may still be loading.
bool isAnyThere() {
  return !GameServerState::Instance().activePlayer->hiddenObjectState.ActiveHiddenObjects.empty();
}

// A full vault takes none, and nobody can make room in it while they are taught.
bool canTakeAny() {
  GameServerState& game = GameServerState::Instance();
  return std::ranges::any_of(
      game.activePlayer->hiddenObjectState.ActiveHiddenObjects, [&game](const auto& crystal) {
        return game.isValidCommand(
            *game.command<GameHiddenObjCollect>(crystal->staticData->getDatabaseID(),
                                                crystal->island->getDatabaseID(), crystal->spawnerId),
            false);
      });
}

struct TutorialCrystalIntro : TutorialBase {
  void Init(const TutorialStatic& data, TutorialMenu& menu, TutorialLocks& locks) override {
    TutorialBase::Init(data, menu, locks);
    ownedBefore_ = owned();
  }
  bool IsDone() const override { return owned() > ownedBefore_; }
  // They come back in time, but only newcomers can have one at once.
  bool IsPossible() const override {
    GameServerState& game = GameServerState::Instance();
    const UICrystalSpawner* source = spawner();
    if (!source) return false;
    if (isAnyThere()) return canTakeAny();
    return game.isValidCommand(
        *game.command<GameHiddenObjForceSpawn>(std::int32_t{source->InstanceItem()->islandDatabaseId},
                                               source->InstanceId()),
        false);
  }

  Routine<> Teach() override {
    locks().closeMenus();
    if (!isAnyThere()) spawner()->ForceSpawnCrystal();
    co_await until([] { return !crystals().empty(); });
    co_await say();
    if (!crystals().empty()) co_await lookAt(crystals().front());  // the others lie beside it
    for (UIHiddenObject* crystal : crystals()) pointAt(crystal->object(), NotificationDirection::above, true);
    locks().allowCrystals();
    co_await forever();
  }

  static UICrystalSpawner* spawner() {
    return dynamic_cast<UICrystalSpawner*>(viewOf(*tuning().crystalSpawner));
  }

 private:
  std::int64_t owned() const {
    const auto& vault = GameServerState::Instance().activePlayer->inventory;
    std::int64_t count = 0;
    for (const EntityStaticDbRef& kind : data().entities) count += vault.count(kind.Id());
    return count;
  }

  std::int64_t ownedBefore_ = 0;  // gifts and rewards bring some, too
};

}  // namespace

void addCrystalSteps(TutorialSteps& steps) { steps.add<TutorialCrystalIntro>(); }

}  // namespace quav
