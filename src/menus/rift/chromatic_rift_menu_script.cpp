#include "menus/rift/chromatic_rift_menu_script.h"

#include <algorithm>

#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/local_data.h"
#include "commands/exploring/rift.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/widget.h"
#include "foundation/util/utils.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "island/popups/item_quantity_selection_popup.h"
#include "island/popups/rift_open_notification_script.h"
#include "localization/vyk_localization.h"
#include "menus/hud/hud_script.h"
#include "menus/rift/chromatic_probability_entry.h"
#include "menus/rift/chromatic_rift_monster_entry.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/levels.h"
#include "model/rules/quests/tutorial_set.h"
#include "model/rules/roles.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/choosing/inventory_panel_script.h"
#include "ui/core/hud_port.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/drop_targets.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/ui_entity_entry.h"
#include "ui/widgets/fading_part.h"
#include "ui/widgets/followers.h"

namespace quav {
namespace {

PlayerState& player() { return *GameServerState::Instance().activePlayer; }

}  // namespace

void ChromaticRiftMenuScript::describe(TypeBuilder<ChromaticRiftMenuScript>& type) {
  using Menu = ChromaticRiftMenuScript;
  type.base<MenuStructureScript>();
  type.fields<&Menu::fragmentTutorial_>();
  type.needs<&Menu::dropzone_, &Menu::monsterGrid, &Menu::scheduleMonsterGrid, &Menu::selectedFragment,
             &Menu::selectedCrystal_, &Menu::reparentTarget_, &Menu::noMonsterLabel_, &Menu::beginButton_,
             &Menu::fragmentInventory_, &Menu::crystalInventory_, &Menu::probabilityGrid_,
             &Menu::probabilityScrollView_, &Menu::schedulePart_, &Menu::choicePart_, &Menu::probabilityPart_,
             &Menu::fragmentPart_, &Menu::crystalPart_, &Menu::monsterEntryTemplate_,
             &Menu::scheduleMonsterEntryTemplate_, &Menu::probabilityTemplate_>();
  type.operation("PrepareAndBeginRiftExploration", &Menu::PrepareAndBeginRiftExploration);
  type.operation("PushOpenSoonMenu", &Menu::PushOpenSoonMenu);
}

UIGameEntity& ChromaticRiftMenuScript::rift() const { return target->require<UIGameEntity>(); }

void ChromaticRiftMenuScript::Init() {
  const auto schedules = Schedules::Instance();
  const std::int32_t island = rift().InstanceItem()->islandDatabaseId;
  const auto* open = schedules ? schedules->GetActiveSchedules(island) : nullptr;
  if (open) cachedActiveSchedules_ = *open;
  menuOpenTime_ = GameServerState::Instance().getTime();
  MenuStructureScript::Init();
  ScaleToScreen();

  beginButton_->Init(*target, {0, -rift().GetLocalPosY()});
  dropzone_->Init(*target, Vec2(0), false);
  selectedFragment->Clear();
  selectedFragment->ItemClicked.subscribe(this, [this](auto...) { fragmentClicked(); });
  selectedFragment->ItemCancelled.subscribe(this, [this](auto...) { drop(*selectedFragment); });
  selectedCrystal_->Clear();
  selectedCrystal_->ItemClicked.subscribe(this, [this](auto...) { crystalClicked(); });
  selectedCrystal_->ItemCancelled.subscribe(this, [this](auto...) { drop(*selectedCrystal_); });
  for (InventoryPanelScript* items : {fragmentInventory_.get(), crystalInventory_.get()}) {
    items->SetReparentTarget(reparentTarget_.get());
    items->OnSelection.subscribe(this, [this](const EntityStatic* item) { askQuantity(*item); });
    items->OnItemGrabbed.subscribe(this, [this](auto&&...) { dropzone_->setColliderEnabled(true); });
    items->OnItemDropped.subscribe(this, [this](const EntityStatic* item, auto, DraggableUIElement& picture) {
      itemDropped(*item, picture);
    });
  }
  SwtichState(ViewState::AllHidden);
  listCrystals();
  startRoutine(listMonsters());
  startRoutine(listOpenSchedules());
}

// --- the lists

int ChromaticRiftMenuScript::MonsterStaticSort(const MonsterStatic& a, const MonsterStatic& b) {
  const std::int32_t level = getPlayerLevel();
  const bool isLocked = a.level > level;
  if (isLocked != (b.level > level)) return isLocked ? 1 : -1;
  if (isLocked && a.level != b.level) return a.level - b.level;
  if (a.getGeneCount() != b.getGeneCount()) return a.getGeneCount() - b.getGeneCount();
  const auto first = a.getSortedGenes(), second = b.getSortedGenes();
  const GameStaticState& catalogue = *GameServerState::Instance().getStaticData();
  for (std::size_t i = 0; i < std::min(first.size(), second.size()); ++i) {
    const std::int32_t difference =
        catalogue.geneIndex(first[i]->getDatabaseID()) - catalogue.geneIndex(second[i]->getDatabaseID());
    if (difference != 0) return difference;
  }
  return 0;
}

// Whoever has changed colour goes by the kind that they were, if the opening takes them back.
const RiftScheduleInstance* ChromaticRiftMenuScript::openingFor(const Monster& monster) const {
  const auto* opening = cachedActiveSchedules_.find(monster.OriginalMonsterDatabaseId());
  return opening && (*opening)->activeMonster(monster.staticData.Id()) ? opening->get() : nullptr;
}

Routine<> ChromaticRiftMenuScript::listMonsters() {
  const std::int32_t island = rift().InstanceItem()->islandDatabaseId;
  std::vector<MonsterPtr> monsters = getPlayerMonsters(player(), island);
  std::ranges::copy(player().getStorageMonsters(island), std::back_inserter(monsters));
  std::erase_if(monsters, [this](const MonsterPtr& monster) {
    return monster->isBusy() || !monster->getMonsterStatic() || !openingFor(*monster);
  });
  monsterGrid->comparison = [](const SceneObject& a, const SceneObject& b) {
    const Monster& first = *a.require<ChromaticRiftMonsterEntry>().ReferenceMonster;
    const Monster& second = *b.require<ChromaticRiftMonsterEntry>().ReferenceMonster;
    const int byKind = MonsterStaticSort(*first.getMonsterStatic(), *second.getMonsterStatic());
    return byKind != 0 ? byKind : first.getLevel() - second.getLevel();
  };
  noMonsterLabel_->setActive(monsters.empty());
  monsterGrid->object().setActive(false);  // until all are there
  WorkBudget budget;
  for (const MonsterPtr& monster : monsters) {
    std::int64_t coins = 0;
    for (const InventoryEntityPtr& item : PrepareCommand(*monster)->cost(player())) {
      if (isCoins(*item)) coins += item->count;
    }
    auto& entry =
        monsterEntryTemplate_->copy(scene(), &monsterGrid->object()).require<ChromaticRiftMonsterEntry>();
    entry.Init(monster, coins);
    entry.dropSprite->reparentTarget = reparentTarget_;
    entry.EntryGrabbed.subscribe(this, [this](auto&) { dtdp_ItemGrabbed(); });
    entry.EntryDropped.subscribe(this, &ChromaticRiftMenuScript::dtdp_ItemDropped);
    entry.dropSprite->ElementClicked.subscribe(this, [this, &entry] { monsterTapped(entry); });
    co_await budget;
  }
  monsterGrid->object().setActive(true);
  monsterGrid->reposition();
}

Routine<> ChromaticRiftMenuScript::listOpenSchedules() {
  GameServerState& game = GameServerState::Instance();
  scheduleMonsterGrid->comparison = [](const SceneObject& a, const SceneObject& b) {
    const auto kind = [](const SceneObject& entry) -> const MonsterStatic& {
      return dynamic_cast<const MonsterStatic&>(*entry.require<UIEntityEntry>().entityStatic);
    };
    return MonsterStaticSort(kind(a), kind(b));
  };
  for (const auto& [id, schedule] : cachedActiveSchedules_) {
    const auto* kind = findDefinition<MonsterStatic>(id);
    if (!kind) continue;
    game.local->UpdateChromaticsSeen(rift().InstanceItem()->islandDatabaseId, id);
    scheduledMonsters_.emplace_back(
        addKindEntry(*scheduleMonsterEntryTemplate_, *scheduleMonsterGrid, *kind));
  }
  scheduleMonsterGrid->reposition();
  for (;;) {
    showTimes();
    co_await seconds(0.5);
  }
}

void ChromaticRiftMenuScript::showTimes() {
  for (const Ref<UIEntityEntry>& entry : scheduledMonsters_) {
    const auto* schedule = cachedActiveSchedules_.find(entry->entityStatic->getDatabaseID());
    const std::int64_t left = (*schedule)->timeRemaining();
    entry->SetTime(left < 1 ? Localize_Get("LABEL_HURRY_UP") : Utils::FormatTimePXNFormat(left));
  }
}

// One for each other colour that the monster can get.
void ChromaticRiftMenuScript::listFragments() {
  InventoryEntityList items;
  for (const RiftForm& form : odds_.forms) {
    if (form.monster->chromaticColor == selectedMonster_->getMonsterStatic()->chromaticColor) continue;
    const auto* fragment =
        GameServerState::Instance().getStaticData()->GetFragmentByColor(form.monster->chromaticColor);
    if (!fragment) continue;
    const std::int32_t id = fragment->getDatabaseID();
    const bool isListed =
        std::ranges::count(items, id, [](const auto& item) { return item->getDatabaseID(); });
    if (!isListed) items.push_back(std::make_shared<InventoryEntity>(id, player().inventory.count(id)));
  }
  fragmentInventory_->Init({}, items, this);
}

void ChromaticRiftMenuScript::listCrystals() {
  InventoryEntityList items;
  const auto* island = findDefinition<IslandStatic>(rift().InstanceItem()->islandDatabaseId);
  for (const EntityStaticDbRef& crystal :
       {island->baseCrystal, island->polishedCrystal, island->carvedCrystal}) {
    if (crystal)
      items.push_back(
          std::make_shared<InventoryEntity>(crystal.Id(), player().inventory.count(crystal.Id())));
  }
  crystalInventory_->Init({}, items, this);
}

// --- dragging

void ChromaticRiftMenuScript::dtdp_ItemGrabbed() {
  dropzone_->setColliderEnabled(true);
  if (dropPoints.empty() || dropPoints.front()->getInChildren<DraggableUIElement>()) return;
  selectedMonster_ = nullptr;
  SwtichState(ViewState::AllHidden);
}

void ChromaticRiftMenuScript::dtdp_ItemDropped(ChromaticRiftMonsterEntry& entry) {
  DraggableUIElement& picture = *entry.dropSprite;
  if (!picture.isLifted()) return;  // the finger has only scrolled the list
  const bool isOver = picture.IsOver(dropzone_->object());
  dropzone_->setColliderEnabled(false);
  if (!isOver || dropPoints.empty()) return picture.ReturnToOrigin(false);
  welcome(entry);
}

// Who taps wants the same as who drags.
void ChromaticRiftMenuScript::monsterTapped(ChromaticRiftMonsterEntry& entry) {
  if (entry.dropSprite->isLifted() || dropPoints.empty()) return;
  entry.dropSprite->Take();
  welcome(entry);
}

void ChromaticRiftMenuScript::welcome(ChromaticRiftMonsterEntry& entry) {
  DraggableUIElement& picture = *entry.dropSprite;
  for (DraggableUIElement* before : dropPoints.front()->allInChildren<DraggableUIElement>()) {
    if (before != &picture) before->ReturnToOrigin(false);
  }
  picture.SettleIn(*dropPoints.front());
  picture.Scale(1.3f);
  selectedMonster_ = entry.ReferenceMonster;
  odds_ = riftOdds(*rift().InstanceItem(), *selectedMonster_);
  listFragments();
  drop(*selectedFragment);
  TutorialPort::current().LaunchTutorial(fragmentTutorial_);
}

void ChromaticRiftMenuScript::itemDropped(const EntityStatic& item, DraggableUIElement& picture) {
  if (!picture.isLifted()) return;
  const bool isOver = picture.IsOver(dropzone_->object());
  dropzone_->setColliderEnabled(false);
  picture.ReturnToOrigin(false);
  if (isOver) askQuantity(item);
}

// --- what is added

void ChromaticRiftMenuScript::SwtichState(ViewState state) {
  using enum ViewState;
  currentState_ = state;
  beginButton_->object().getInChildren<Button>()->setUsable(state != AllHidden);
  schedulePart_->Show(state == AllHidden);
  choicePart_->Show(state != AllHidden);
  fragmentPart_->Show(state == FragmentSelection);
  crystalPart_->Show(state == CrystalSelection);
  probabilityPart_->Show(state == ProbabilityNotReadyForCrystal || state == ProbabilityReadyForCrystal);
  const bool takesCrystals = state == CrystalSelection || state == ProbabilityReadyForCrystal;
  selectedCrystal_->object().require<Widget>().setAlpha(takesCrystals ? 1 : 0.5f);
}

const ChromaticFragmentStatic* ChromaticRiftMenuScript::SelectedFragmentStatic() const {
  return dynamic_cast<const ChromaticFragmentStatic*>(selectedFragment->entityStatic);
}

void ChromaticRiftMenuScript::choose(const EntityStatic& item, int quantity) {
  const bool isFragment = dynamic_cast<const ChromaticFragmentStatic*>(&item);
  UIFragmentEntry& choice = isFragment ? *selectedFragment : *selectedCrystal_;
  if (quantity < 1) return drop(choice);
  choice.Init(&item, {.showCount = true, .showSprite = true, .showCancel = true});
  choice.SetSprite(item.IconRef);
  choice.SetQuantity(quantity);
  choice.SetWarningQuantity(item.getCount());
  if (isFragment) selectedCrystal_->Clear();
  SwtichState(ViewState::ProbabilityReadyForCrystal);
  showOdds();
}

// Without fragments crystals are of no use.
void ChromaticRiftMenuScript::drop(UIFragmentEntry& choice) {
  choice.Clear();
  const bool hasFragment = &choice != selectedFragment.get();
  if (!hasFragment) selectedCrystal_->Clear();
  SwtichState(hasFragment ? ViewState::ProbabilityReadyForCrystal : ViewState::ProbabilityNotReadyForCrystal);
  showOdds();
}

void ChromaticRiftMenuScript::fragmentClicked() {
  if (selectedFragment->entityStatic) return askQuantity(*selectedFragment->entityStatic);
  const bool isChoosing = currentState_ == ViewState::FragmentSelection;
  SwtichState(isChoosing ? ViewState::ProbabilityNotReadyForCrystal : ViewState::FragmentSelection);
}

void ChromaticRiftMenuScript::crystalClicked() {
  if (selectedCrystal_->entityStatic) return askQuantity(*selectedCrystal_->entityStatic);
  if (!SelectedFragmentStatic()) {
    UIManager::Instance()->DisplayNotification("NOTIFICATION_CHROMATIC_RIFT_SELECT_FRAGMENT");
    return;
  }
  const bool isChoosing = currentState_ == ViewState::CrystalSelection;
  SwtichState(isChoosing ? ViewState::ProbabilityReadyForCrystal : ViewState::CrystalSelection);
}

std::int32_t ChromaticRiftMenuScript::CalculateCrystalIncrement(const EntityStatic& crystal) const {
  const auto* island = findDefinition<IslandStatic>(rift().InstanceItem()->islandDatabaseId);
  const std::int32_t id = crystal.getDatabaseID();
  if (id == island->baseCrystal.Id()) return tuning().baseCrystalBoost;
  if (id == island->polishedCrystal.Id()) return tuning().polishedCrystalBoost;
  if (id == island->carvedCrystal.Id()) return tuning().carvedCrystalBoost;
  Log::error("Should never get to this point");
  return 1;
}

// No more than make a difference; the player can buy what is missing.
void ChromaticRiftMenuScript::askQuantity(const EntityStatic& item) {
  const auto* fragment = dynamic_cast<const ChromaticFragmentStatic*>(&item);
  const auto* chosen = fragment ? fragment : SelectedFragmentStatic();
  const RiftForm* form = chosen ? odds_.form(chosen->fragmentColor) : nullptr;
  const std::int32_t step = fragment ? tuning().fragmentBoost : CalculateCrystalIncrement(item);
  std::int32_t most = 100, chance = 0;
  if (form && fragment) {
    chance = form->chance;
    most = itemsToCertainty(chance, step);
  } else if (form) {
    chance = cut32(form->chance + selectedFragment->quantity * tuning().fragmentBoost);
    most = std::max(itemsWithinCertainty(chance, step), 0);  // the last fragment may be more than enough
  }
  const auto manager = UIManager::Instance();
  auto* popup = manager->PushMenu<ItemQuantitySelectionPopup>("menu_popup_fragment_selection",
                                                              manager->frontPopupRoot.get());
  if (!popup) return;
  popup->Init(item, 0, most, static_cast<int>(item.getCount()));
  popup->InitProbability(chance, step);
  popup->OnQuantitySelectionConfirm.subscribe(this, &ChromaticRiftMenuScript::choose);
}

// --- what comes of it

void ChromaticRiftMenuScript::showOdds() {
  probabilities_.stop();
  probabilities_ = startRoutine(PopulateProbability());
}

// A fragment decides for its colour: either that comes of it, or nothing.
Routine<> ChromaticRiftMenuScript::PopulateProbability() {
  for (auto* row : probabilityGrid_->object().allInChildren<ChromaticProbabilityEntry>())
    row->object().destroy();
  if (!selectedMonster_) co_return;
  std::vector<ChromaticProbabilityEntry*> rows;
  const auto add = [&](const MonsterStatic& monster, std::int32_t chance, std::int64_t time) {
    auto& row =
        probabilityTemplate_->copy(scene(), &probabilityGrid_->object()).require<ChromaticProbabilityEntry>();
    row.Init(monster, chance);
    row.SetReturnTime(time);
    rows.push_back(&row);
  };
  const MonsterStatic& kind = *selectedMonster_->getMonsterStatic();
  if (const ChromaticFragmentStatic* fragment = SelectedFragmentStatic()) {
    if (const RiftForm* form = odds_.form(fragment->fragmentColor)) {
      std::int64_t bonus = selectedFragment->quantity * tuning().fragmentBoost;
      if (selectedCrystal_->entityStatic)
        bonus += selectedCrystal_->quantity * CalculateCrystalIncrement(*selectedCrystal_->entityStatic);
      const std::int32_t chance = raisedChance(form->chance, 1, bonus);
      add(*form->monster, chance, form->seconds);
      add(kind, certainty - chance, odds_.failedSeconds);
    }
  } else {
    const RiftScheduleInstance& opening = *openingFor(*selectedMonster_);
    for (const RiftForm& form : odds_.forms) {
      const IntegerDecimal time = opening.GetExplorationTimeWithBonuses(
          IntegerDecimal(form.seconds), kind.getDatabaseID(), form.monster->getDatabaseID(),
          rift().InstanceItem()->islandDatabaseId);
      add(*form.monster, form.chance, time.IntegralPart());
    }
  }
  probabilityGrid_->comparison = [](const SceneObject& a, const SceneObject& b) {
    return b.require<ChromaticProbabilityEntry>().percent() -
           a.require<ChromaticProbabilityEntry>().percent();
  };
  probabilityGrid_->reposition();
  probabilityScrollView_->resetPosition();
  co_await nextFrame();
  for (ChromaticProbabilityEntry* row : rows) row->StartFill();
}

std::shared_ptr<ServerCommand> ChromaticRiftMenuScript::PrepareCommand(const Monster& monster) const {
  const auto chosen = [](const UIFragmentEntry& choice) {
    return choice.entityStatic ? choice.entityStatic->getDatabaseID() : -1;
  };
  const auto command = GameServerState::Instance().command<GameRiftExplorePrep>(
      rift().InstanceId(), monster.instanceId, rift().InstanceItem()->islandDatabaseId,
      chosen(*selectedFragment), selectedFragment->quantity, chosen(*selectedCrystal_),
      selectedCrystal_->quantity, openingFor(monster)->id);
  command->when = menuOpenTime_;
  return command;
}

void ChromaticRiftMenuScript::PrepareAndBeginRiftExploration() {
  if (selectedMonster_ && !isClosing()) startRoutine(BeginRiftExploration());
}

Routine<> ChromaticRiftMenuScript::BeginRiftExploration() {
  const std::int32_t monster = selectedMonster_->instanceId;
  const auto isMissing = [](ValidationCode code) { return code == ValidationCode::INSUFFICIENT_ITEM; };
  ActionResult done =
      act(PrepareCommand(*selectedMonster_), {.rewardsComeLater = true, .refused = isMissing});
  if (isMissing(done.code)) {
    GameServerState::Instance().SendMetricEvent("buy_missing", {{"reason", "rift"}});
    done = co_await buyMissingMaterials(done.command, {.rewardsComeLater = true}, true);
  }
  if (!done || isClosing()) co_return;
  const Ref<Grid>& grid = rift().grid;
  if (UIGameEntity* view = grid->view(monster)) grid->DestroyGameEntity(*view);
  grid->DeselectEntity();  // which closes this menu
}

void ChromaticRiftMenuScript::PushOpenSoonMenu() {
  if (!isClosing()) RiftOpenNotificationScript::open(rift().InstanceItem()->islandDatabaseId);
}

}  // namespace quav
