#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/routine.h"
#include "menus/rift/rift_odds.h"
#include "model/player/server_time.h"
#include "model/rules/schedules/schedules.h"
#include "ui/core/menu_structure_script.h"

namespace quav {

class ChromaticFragmentStatic;
class ChromaticRiftMonsterEntry;
class EntityStatic;
class FadingPart;
class InventoryPanelScript;
class Layout;
class Monster;
class MonsterStatic;
class DraggableUIElement;
class ScrollView;
class ServerCommand;
class Template;
class TutorialSet;
class UIDropZone;
class UIEntityEntry;
class UIFollowEntity;
class UIFragmentEntry;
class UIGameEntity;

// The player drags a monster onto the rift, may add fragments of a colour and crystals of the island, sees
// what will come of it, and sends the monster off. The target is the view of the rift.
class ChromaticRiftMenuScript final : public MenuStructureScript {
 public:
  // What is open beside the rift: who is welcome, what there is to add, or how likely everything is. Crystals
  // need a fragment.
  enum class ViewState {
    FragmentSelection,
    CrystalSelection,
    ProbabilityNotReadyForCrystal,
    ProbabilityReadyForCrystal,
    AllHidden,
  };

  static void describe(TypeBuilder<ChromaticRiftMenuScript>& type);
  void Init() override;

  void PrepareAndBeginRiftExploration();
  void PushOpenSoonMenu();

  // Who can be had already comes first, then who has fewer genes.
  static int MonsterStaticSort(const MonsterStatic& a, const MonsterStatic& b);

  // --- for whoever teaches the player
  ViewState CurrentState() const { return currentState_; }
  Ref<Layout> monsterGrid, scheduleMonsterGrid;
  Ref<UIFragmentEntry> selectedFragment;

 private:
  UIGameEntity& rift() const;

  // --- the lists
  const RiftScheduleInstance* openingFor(const Monster& monster) const;  // none when it cannot be sent
  Routine<> listMonsters();
  Routine<> listOpenSchedules();
  void showTimes();
  void listFragments();
  void listCrystals();

  // --- dragging
  void dtdp_ItemGrabbed();
  void dtdp_ItemDropped(ChromaticRiftMonsterEntry& entry);
  void monsterTapped(ChromaticRiftMonsterEntry& entry);
  void welcome(ChromaticRiftMonsterEntry& entry);
  void itemDropped(const EntityStatic& item, DraggableUIElement& picture);

  // --- what is added
  void SwtichState(ViewState state);
  void choose(const EntityStatic& item, int quantity);
  void drop(UIFragmentEntry& choice);
  void fragmentClicked();
  void crystalClicked();
  void askQuantity(const EntityStatic& item);
  const ChromaticFragmentStatic* SelectedFragmentStatic() const;
  std::int32_t CalculateCrystalIncrement(const EntityStatic& crystal) const;

  // --- what comes of it
  void showOdds();
  Routine<> PopulateProbability();
  std::shared_ptr<ServerCommand> PrepareCommand(const Monster& monster) const;
  Routine<> BeginRiftExploration();

  std::shared_ptr<Monster> selectedMonster_;  // on the rift
  RiftOdds odds_;                             // of that monster
  ViewState currentState_ = ViewState::AllHidden;
  // What was open when the menu opened stays open for it.
  Schedules::RiftsByMonster cachedActiveSchedules_;
  ServerTime menuOpenTime_;
  std::vector<Ref<UIEntityEntry>> scheduledMonsters_;
  RoutineHandle probabilities_;

  // --- from the template
  std::shared_ptr<TutorialSet> fragmentTutorial_;
  Ref<UIDropZone> dropzone_;
  Ref<UIFragmentEntry> selectedCrystal_;
  std::shared_ptr<Template> monsterEntryTemplate_, scheduleMonsterEntryTemplate_, probabilityTemplate_;
  Ref<SceneObject> reparentTarget_, noMonsterLabel_;
  Ref<UIFollowEntity> beginButton_;
  Ref<InventoryPanelScript> fragmentInventory_, crystalInventory_;
  Ref<Layout> probabilityGrid_;
  Ref<ScrollView> probabilityScrollView_;
  Ref<FadingPart> schedulePart_, choicePart_, probabilityPart_, fragmentPart_, crystalPart_;
};

}  // namespace quav
