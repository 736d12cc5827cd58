// Two monsters get an egg.

#include <set>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "island/entities/ui_game_entity.h"
#include "menus/monsters/breeding_entry.h"
#include "menus/monsters/breeding_menu_script.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/widgets/followers.h"

namespace quav {
namespace {

const EntityStatic& nest() { return *tuning().breedingGround; }

// Of two kinds, or there is nothing to teach.
bool hasPair() {
  std::set<std::int32_t> kinds;
  for (const MonsterPtr& monster :
       getPlayerMonsters(*GameServerState::Instance().activePlayer, coreIslandId())) {
    if (BreedingMenuScript::canBreed(*monster)) kinds.insert(monster->staticData.Id());
  }
  return kinds.size() >= 2;
}

struct BreedingStep : TutorialBase {
  bool IsDone() const override { return queuedIn(nest()) > 0 || !hasPair(); }

  // Only this monster can be lifted out of the list.
  static void letLift(const BreedingMenuScript& menu, const BreedingEntry* entry) {
    for (BreedingEntry* other : menu.grid->object().allInChildren<BreedingEntry>()) {
      other->SetActive(other == entry);
    }
  }
};

// Leads to the nest.
struct TutorialBreedingIntro : BreedingStep {
  Routine<> Teach() override {
    co_await leadTo(nest(), Words::first, 1);
    co_await opened<BreedingMenuScript>();
  }
};

// One monster comes into the nest: the one that content names, if it is old enough.
struct TutorialBreeding : BreedingStep {
  Routine<> Teach() override {
    const Ref<BreedingMenuScript> breeding = openMenu<BreedingMenuScript>();
    if (!breeding) co_return goBack();
    locks().keepOpen(*breeding);
    const Ref<BreedingEntry> entry = toLift(*breeding);
    SceneObject* place = breeding->freePlace();
    if (!entry || !place) co_return;
    letLift(*breeding, entry.get());
    co_await say();
    showDragging(entry->dropSprite->object(), *place);
    co_await until([=] { return !breeding || contains(breeding->chosen(), entry.get()); });
  }

  BreedingEntry* toLift(const BreedingMenuScript& menu) const {
    const auto chosen = menu.chosen();
    BreedingEntry* found = nullptr;
    for (BreedingEntry* entry : menu.grid->object().allInChildren<BreedingEntry>()) {
      const auto& kind = entry->monster->staticData;
      const bool isThere = std::ranges::any_of(
          chosen, [&](const BreedingEntry* other) { return other->monster->staticData == kind; });
      if (isThere || !BreedingMenuScript::canBreed(*entry->monster)) continue;
      if (kind.Id() == entity().getDatabaseID()) return entry;
      if (!found) found = entry;
    }
    return found;
  }
};

struct TutorialBreedingEnd : BreedingStep {
  Routine<> Teach() override {
    const Ref<BreedingMenuScript> breeding = openMenu<BreedingMenuScript>();
    if (!breeding || breeding->freePlace()) co_return goBack();
    locks().keepOpen(*breeding);
    letLift(*breeding, nullptr);
    co_await say();
    pointAt(breeding->breedingButton->object().getInChildren<Button>()->object());
    co_await forever();
  }
};

}  // namespace

void addBreedingSteps(TutorialSteps& steps) {
  steps.add<TutorialBreedingIntro, TutorialBreeding, TutorialBreedingEnd>();
}

}  // namespace quav
