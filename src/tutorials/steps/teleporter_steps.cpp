// The teleporter takes monsters to other islands.

#include "engine/ui/button.h"
#include "localization/vyk_localization.h"
#include "menus/travel/teleport_island_entry.h"
#include "menus/travel/teleport_monster_entry.h"
#include "menus/travel/teleporter_menu_script.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/rules/roles.h"
#include "tutorials/tutorial_steps.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/popups/confirmation_script.h"

namespace quav {
namespace {

const EntityStatic& teleporter() { return *tuning().teleporter; }

// Somebody is on the way, so the player knows how.
struct TeleporterStep : TutorialBase {
  bool IsDone() const override { return queuedIn(teleporter()) > 0; }
};

// Its menu has just opened, and makes way for the words.
struct TutorialTeleporterIntro : TeleporterStep {
  Routine<> Teach() override {
    locks().closeMenus();
    co_await tell();
    showIsland(0.5f, 1.5f);
  }
};

struct TutorialTeleporterSelect : TeleporterStep {
  bool IsDone() const override { return TeleporterStep::IsDone() || openMenu<TeleporterMenuScript>(); }
  Routine<> Teach() override {
    co_await leadTo(teleporter(), Words::last);
    co_await opened<TeleporterMenuScript>();
  }
};

// The player chooses the island that the lesson is about. It may have a price, so that the menu can be closed
// instead.
struct TutorialTeleportMonsterIntro : TeleporterStep {
  bool IsPossible() const override { return openMenu<TeleporterMenuScript>(); }
  Routine<> Teach() override {
    const Ref<TeleporterMenuScript> ring = openMenu<TeleporterMenuScript>();
    ring->PrepareForTeleportTutorial();
    letTouch({});
    co_await say();
    const Ref<TeleportIslandEntry> island = ring->NearestIsland();
    for (const TeleportIslandEntry* other : ring->object().allInChildren<TeleportIslandEntry>()) {
      if (island && other != island.get()) other->object().require<Button>().setUsable(false);
    }
    co_await guide([ring, island]() -> std::optional<Sign> {
      if (ring && ring->FirstTraveller()) return std::nullopt;
      if (!island || openMenu<ConfirmationScript>()) return Sign{};  // what it costs is up to the player
      return Sign{&island->object(), nullptr, NotificationDirection::right};
    });
  }
};

struct TravellerStep : TeleporterStep {
  Routine<> Teach() override {
    const Ref<TeleporterMenuScript> ring = openMenu<TeleporterMenuScript>();
    const Ref<TeleportMonsterEntry> traveller = ring ? ring->FirstTraveller() : nullptr;
    if (!traveller) co_return goBack();
    locks().keepOpen(*ring);
    const std::string text =
        VykLocalization::getString(data().banner, {{"{MONSTER_NAME}", traveller->monster->name}});
    co_await menu().OpenBannerWindow(text, data().isLow, Others::wait);
    show(*ring, *traveller);
    co_await menu().Next();
  }
  virtual void show(TeleporterMenuScript& ring, TeleportMonsterEntry& traveller) = 0;
};

// Who can go.
struct TutorialTeleportMonster : TravellerStep {
  void show(TeleporterMenuScript&, TeleportMonsterEntry& traveller) override {
    pointAt(traveller.object(), NotificationDirection::right);
  }
};

// And how; whether it really goes is up to the player.
struct TutorialTeleporterEnd : TravellerStep {
  void show(TeleporterMenuScript& ring, TeleportMonsterEntry& traveller) override {
    showDragging(traveller.dropSprite->object(), *ring.target);
  }
};

}  // namespace

void addTeleporterSteps(TutorialSteps& steps) {
  steps.add<TutorialTeleporterIntro, TutorialTeleporterSelect, TutorialTeleportMonsterIntro,
            TutorialTeleportMonster, TutorialTeleporterEnd>();
}

}  // namespace quav
