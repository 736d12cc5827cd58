#include "menus/travel/teleporter_menu_script.h"

#include <algorithm>

#include "base/numbers.h"
#include "base/text.h"
#include "client/game_server_state.h"
#include "commands/buying_missing.h"
#include "commands/entities/favorites.h"
#include "commands/exploring/teleporting.h"
#include "commands/islands/land.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/travelling.h"
#include "localization/vyk_localization.h"
#include "menus/hud/hud_script.h"
#include "menus/travel/map_menu_script.h"
#include "menus/travel/teleport_island_entry.h"
#include "menus/travel/teleport_monster_entry.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/ports/interface_port.h"
#include "model/ports/metrics_port.h"
#include "model/rules/quests/tutorial_set.h"
#include "model/rules/roles.h"
#include "ui/actions/buying_missing_materials.h"
#include "ui/actions/player_action.h"
#include "ui/core/tutorial_port.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/popups/buy_materials_confirmation_script.h"

namespace quav {
namespace {

// To where the list begins, as far as that goes.
void scrollTo(const SceneObject& entry) {
  auto& list = *entry.getInParents<ScrollView>();
  const float first = entry.parent()->children().front()->transform().position().y;
  list.resetPosition();
  list.moveBy({0, first - entry.transform().position().y});
  list.restrictWithinBounds();
}

}  // namespace

void TeleporterMenuScript::describe(TypeBuilder<TeleporterMenuScript>& type) {
  using Menu = TeleporterMenuScript;
  type.base<MenuScript>();
  type.needs<&Menu::islandGrid_, &Menu::monsterGrid_, &Menu::monsterScrollView_, &Menu::reparentTarget_,
             &Menu::hint_, &Menu::dragHint_, &Menu::islandEntryTemplate_, &Menu::monsterEntryTemplate_>();
  type.fields<&Menu::teleportTutorialSet_>();
}

void TeleporterMenuScript::Init() {
  ScaleToScreen();
  MenuScript::Init();
  fillIslands();
  if (!teleportTutorialSet_->IsComplete() && NearestIsland())
    TutorialPort::current().LaunchTutorial(teleportTutorialSet_);
}

void TeleporterMenuScript::Pop() {
  MenuScript::Pop();
  TransitionComplete();
}

std::int32_t TeleporterMenuScript::teleporterId() const {
  return target->require<UIGameEntity>().InstanceId();
}

TeleportIslandEntry* TeleporterMenuScript::NearestIsland() const {
  GameServerState& game = GameServerState::Instance();
  const auto isPossible = [&](const std::shared_ptr<ServerCommand>& command) {
    game.applyBestOffer(*command);
    return game.commandValidate(*command) == ValidationCode::SUCCESS;
  };
  for (auto* entry : islandGrid_->object().allInChildren<TeleportIslandEntry>()) {
    const std::int32_t island = entry->island->databaseId;
    if (!game.activePlayer->hasIsland(island) && !isPossible(game.command<GameAddIsland>(island))) continue;
    const auto canGo = [&](const auto& monster) {
      return isPossible(game.command<GameTeleportPrep2>(teleporterId(), monster->instanceId, island));
    };
    if (std::ranges::any_of(entry->monsters, canGo)) return entry;
  }
  return nullptr;
}

TeleportMonsterEntry* TeleporterMenuScript::FirstTraveller() const {
  const auto entries = monsterGrid_->object().allInChildren<TeleportMonsterEntry>();
  const auto first = std::ranges::find_if(entries, &TeleportMonsterEntry::isAvailable);
  return first == entries.end() ? nullptr : *first;
}

void TeleporterMenuScript::PrepareForTeleportTutorial() {
  for (const auto& [id, entry] : islandEntries_) entry->satelliteButton->setUsable(false, Change::atOnce);
}

// --- islands

void TeleporterMenuScript::fillIslands() {
  std::vector<const IslandStatic*> islands;
  for (const auto& container : GameServerState::Instance().getStaticData()->islandContainers) {
    const IslandStatic* island = container ? container->IslandInfo.get() : nullptr;
    if (island && island != coreIsland() && island != limboIsland() && island != zodiacIsland()) {
      islands.push_back(island);
    }
  }
  std::ranges::sort(islands, {}, travelOrder);
  for (const IslandStatic* island : islands) {
    auto& entry = islandEntryTemplate_->copy(scene(), &islandGrid_->object()).require<TeleportIslandEntry>();
    entry.Init(*island, travellersTo(*island));
    entry.EntrySelected.subscribe(this, [this](TeleportIslandEntry& chosen) {
      filling_.stop();
      filling_ = startRoutine(choose(chosen, -1));
    });
    islandEntries_[island->databaseId] = entry;
  }
  islandGrid_->reposition();
}

void TeleporterMenuScript::JumpTo(std::int32_t islandId, std::int32_t monsterId) {
  const auto entry = islandEntries_.find(islandId);
  if (entry == islandEntries_.end()) return;
  scrollTo(entry->second->object());
  filling_.stop();
  filling_ = startRoutine(choose(entry->second, monsterId));
}

Routine<> TeleporterMenuScript::choose(Ref<TeleportIslandEntry> entry, std::int32_t monsterId) {
  const IslandStatic& island = *entry->island;
  const bool isOpen = co_await openIsland(island.databaseId);
  if (isClosing() || !target) co_return;
  // Nobody goes to an island that is not the player's; where nobody can, they may see who will some day.
  if (!isOpen && whyNobodyHops(island).empty()) co_return;
  if (selectedIslandEntry_) selectedIslandEntry_->SetSelected(false);
  selectedIslandEntry_ = entry;
  entry->SetSelected(isOpen);  // else it can be asked for again
  co_await fillMonsters(island, entry->monsters, monsterId);
}

// --- monsters: who can go comes first, then who has grown more

Routine<> TeleporterMenuScript::fillMonsters(const IslandStatic& island, Monsters candidates,
                                             std::int32_t monsterId) {
  struct Candidate {
    std::shared_ptr<Monster> monster;
    std::shared_ptr<GameTeleportPrep2> command;
    bool isAvailable, isBusy;
  };
  GameServerState& game = GameServerState::Instance();
  const Ref<Grid>& grid = GameStateManager::Instance().grid;
  std::vector<Candidate> sorted;
  for (const auto& monster : candidates) {
    const auto command =
        game.command<GameTeleportPrep2>(teleporterId(), monster->instanceId, island.databaseId);
    game.applyBestOffer(*command);
    const ValidationCode code = game.commandValidate(*command);
    const UIGameEntity* view = grid ? grid->view(monster->instanceId) : nullptr;
    const bool isBusy = view && view->ActivePlaceholder;
    const bool isPossible = code == ValidationCode::SUCCESS || code == ValidationCode::INSUFFICIENT_CURRENCY;
    sorted.push_back({monster, command, isPossible && !isBusy, isBusy});
  }
  std::ranges::stable_sort(
      sorted, {}, [](const Candidate& one) { return std::pair(!one.isAvailable, -one.monster->getLevel()); });

  hint_->setActive(false);
  dragHint_->setActive(!sorted.empty() && sorted.front().isAvailable);
  monsterGrid_->clear();
  monsterScrollView_->resetPosition();
  TeleportMonsterEntry* wanted = nullptr;
  WorkBudget budget;
  for (const Candidate& one : sorted) {
    auto& entry =
        monsterEntryTemplate_->copy(scene(), &monsterGrid_->object()).require<TeleportMonsterEntry>();
    entry.Init(one.monster, one.command, one.isAvailable, one.isBusy);
    entry.dropSprite->reparentTarget = reparentTarget_;
    entry.EntryDropped.subscribe(this, &TeleporterMenuScript::dropped);
    entry.dropSprite->ElementClicked.subscribe(this, [this, &entry] { tapped(entry); });
    if (one.monster->instanceId == monsterId) wanted = &entry;
    monsterGrid_->reposition();
    co_await budget;
  }
  if (wanted) scrollTo(wanted->object());
}

// --- sending one

void TeleporterMenuScript::dropped(TeleportMonsterEntry& entry) {
  if (!entry.dropSprite->isLifted()) return;  // the finger has only scrolled the list
  if (!target || !entry.dropSprite->IsOver(*target)) return entry.dropSprite->ReturnToOrigin(false);
  trip_.stop();
  trip_ = startRoutine(send(entry));
}

// Who taps wants the same as who drags.
void TeleporterMenuScript::tapped(TeleportMonsterEntry& entry) {
  if (entry.dropSprite->isLifted()) return;
  entry.dropSprite->Take();
  trip_.stop();
  trip_ = startRoutine(send(entry));
}

Routine<> TeleporterMenuScript::send(Ref<TeleportMonsterEntry> entry) {
  const std::shared_ptr<Monster> monster = entry->monster;
  const IslandStatic& island = *selectedIslandEntry_->island;
  if (co_await askAndPay(entry->trip, *monster, island)) {
    if (entry) entry->dropSprite->object().destroy();
    depart(*monster, island);
  } else if (entry) {
    entry->dropSprite->ReturnToOrigin(false);
  }
}

Routine<bool> TeleporterMenuScript::askAndPay(std::shared_ptr<GameTeleportPrep2> command,
                                              const Monster& monster, const IslandStatic& island) {
  GameServerState& game = GameServerState::Instance();
  const std::string islandName = VykLocalization::getString(island.islandName);
  const auto explains = [&](ValidationCode code) {
    if (code == ValidationCode::LAST_ENTITY_OF_TYPE) {
      InterfacePort::current().DisplayNotification("ERROR_TELEPORT_LAST_MONSTER");
    } else if (code == ValidationCode::INSUFFICIENT_TELEPORT_LEVEL) {
      InterfacePort::current().DisplayNotification(VykLocalization::getString(
          "ERROR_INSUFFICIENT_TELEPORT_LEVEL",
          {{"{0}", monster.name}, {"{1}", std::to_string(island.teleportLevel)}, {"{2}", islandName}}));
    } else {
      return false;
    }
    return true;
  };
  if (explains(game.commandValidate(*command))) co_return false;

  const std::string question = VykLocalization::getString(
      monster.getCostumeUnlocked() ? "CONFIRMATION_TELEPORT_MONSTER_WITH_COSTUME"
                                   : "CONFIRMATION_TELEPORT_MONSTER",
      {{"{MONSTER_NAME}", VykLocalization::getString(monster.name)},
       {"{ISLAND_NAME}", islandName},
       {"{CORE_ISLAND_NAME}", VykLocalization::getString(coreIsland()->islandName)}});
  if (!co_await confirm(question)) co_return false;

  command->when = game.getTime();  // the player may have thought for long
  const auto isShort = [](ValidationCode code) { return code == ValidationCode::INSUFFICIENT_CURRENCY; };
  const ActionResult done =
      act(command, {.promised = command, .showsGains = false, .refused = [&](ValidationCode code) {
                      return isShort(code) || explains(code);
                    }});
  if (isShort(done.code)) co_return co_await buyMissing(command);
  co_return static_cast<bool>(done);
}

Routine<bool> TeleporterMenuScript::buyMissing(std::shared_ptr<GameTeleportPrep2> command) {
  GameServerState& game = GameServerState::Instance();
  const auto purchase = game.command<GameDiamondsBuyMissing>(std::shared_ptr<ServerCommand>(command));
  game.applyBestOffer(*purchase);
  const Ref<ConfirmationScript> question = askToBuyMissing("CONFIRMATION_BUY_MISSING_MATERIALS", *purchase);
  playErrorSound();
  game.SendMetricEvent("buy_missing", {{"reason", "teleport"}});
  if (!co_await answerOf(question)) co_return false;
  purchase->when = command->when = game.getTime();
  co_return static_cast<bool>(act(purchase, {.promised = purchase, .showsGains = false}));
}

// The teleporter is selected anew: that closes this menu, and shows who is on the way.
void TeleporterMenuScript::depart(const Monster& monster, const IslandStatic& island) {
  GameServerState& game = GameServerState::Instance();
  constexpr std::string_view prefix = "ISLAND_NAME_";
  std::string place = island.islandName;
  replaceFirst(place, prefix, "");
  MetricsPort::current().LogEvent("teleport_" + toLower(place) + "_start", {});
  GameStateManager::Instance().SyncUI(true);
  if (monster.getFavorite()) {
    game.tryCommand(game.command<GameEntityRefreshFavorite>(monster.instanceId));
  }
  const Ref<Grid> grid = GameStateManager::Instance().grid;
  if (!grid) return;
  if (UIGameEntity* view = grid->view(monster.instanceId)) grid->DestroyGameEntity(*view);
  const Ref<UIGameEntity> teleporter = grid->SelectedEntity;
  grid->DeselectEntity();
  if (teleporter) grid->AttemptSelectEntity(teleporter.get());
}

}  // namespace quav
