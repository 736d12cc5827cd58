#include "menus/monsters/breeding_menu_script.h"

#include <algorithm>
#include <string_view>
#include <tuple>

#include "base/merge_sort.h"
#include "client/game_server_state.h"
#include "commands/breeding/breeding.h"
#include "engine/animator/animator.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "menus/goals/way_to_goal.h"
#include "menus/monsters/breeding_entry.h"
#include "menus/monsters/retry_breed_confirmation_script.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/quests/quest.h"
#include "model/rules/quests/quest_static.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/drop_targets.h"
#include "ui/widgets/followers.h"

namespace quav {
namespace {

bool isOldEnough(const Monster& monster) { return monster.getLevel() >= tuning().minBreedLevel; }
bool singsDuets(const Monster& monster) {
  return monster.getMonsterStatic() && !monster.getMonsterStatic()->isLocked;
}

DraggableUIElement* pictureIn(const Ref<SceneObject>& slot) {
  return slot ? slot->getInChildren<DraggableUIElement>() : nullptr;
}

}  // namespace

void BreedingMenuScript::describe(TypeBuilder<BreedingMenuScript>& type) {
  type.base<MenuStructureScript>();
  type.needs<&BreedingMenuScript::grid, &BreedingMenuScript::breedingButton,
             &BreedingMenuScript::reparentTarget_, &BreedingMenuScript::hint_, &BreedingMenuScript::dropZone_,
             &BreedingMenuScript::levelTwoNotification_, &BreedingMenuScript::levelNotificationLabel_,
             &BreedingMenuScript::breedingEntryTemplate_>();
  type.fields<&BreedingMenuScript::nestScale_>();
  type.operation("BreedMonsters", &BreedingMenuScript::BreedMonsters);
  type.operation("ShowRetryBreedingConfirmation", &BreedingMenuScript::ShowRetryBreedingConfirmation);
}

void BreedingMenuScript::Init() {
  ScaleToScreen();
  const auto& view = target->require<UIGameEntity>();
  breedingButton->Init(*target, {0, -view.GetLocalPosY()});
  levelTwoNotification_->Init(*target, {0, 3});
  dropZone_->Init(*target, Vec2(0), true);
  Populate();
  MenuStructureScript::Init();

  PlayerState& player = *GameServerState::Instance().activePlayer;
  player.info.RefreshLastBreedingCombination(groundId());
  const auto* last = player.info.getLastBreedingCombination(groundId());
  const auto isReady = [&](std::int32_t id) {
    const MonsterPtr monster = findMonster(player, id);
    return monster && canBreed(*monster);
  };
  if (!last || !isReady(last->monsterId1) || !isReady(last->monsterId2))
    HudPort::current().SetButtonEnabled("ContextButton_Retry_Breed", false);
  if (const auto goal = last ? goalForDuet() : nullptr) {
    hint_->setText(Localize_Get(goal->data->description));  // who has bred before knows what to do
  } else if (std::ranges::any_of(grid->object().allInChildren<BreedingEntry>(),
                                 [](const auto* entry) { return !isOldEnough(*entry->monster); })) {
    hint_->setText(VykLocalization::getString("HINT_BREEDING_TOO_YOUNG",
                                              {{"{LEVEL}", std::to_string(tuning().minBreedLevel)}}));
  }
}

// The breeding ground stays selected, so its own buttons come back.
void BreedingMenuScript::Pop() {
  MenuStructureScript::Pop();
  const auto* view = target ? target->get<UIGameEntity>() : nullptr;
  if (view && view->IsSelected() && view->SelectedContext()) {
    HudPort::current().QueueContext(view->SelectedContext());
  }
}

// --- the list

void BreedingMenuScript::Populate() {
  // Who can be bred comes first, then who has more genes; the rest is by kind, level and name.
  grid->comparison = comparedBy([](const SceneObject& entry) {
    const Monster& monster = *entry.require<BreedingEntry>().monster;
    const MonsterStatic& kind = *monster.getMonsterStatic();
    return std::tuple(!canBreed(monster), -kind.getGeneCount(), std::string_view(kind.entityName),
                      -monster.getLevel(), std::string_view(monster.name));
  });
  auto monsters = getPlayerMonsters(*GameServerState::Instance().activePlayer,
                                    GameStateManager::Instance().GetCurrentIslandId());
  std::erase_if(monsters, [](const MonsterPtr& monster) { return !singsDuets(*monster); });
  if (monsters.size() < 2) return;
  for (const MonsterPtr& monster : monsters) {
    auto& entry = breedingEntryTemplate_->copy(scene(), &grid->object()).require<BreedingEntry>();
    entry.Init(monster, canBreed(*monster));
    entry.dropSprite->reparentTarget = reparentTarget_;
    entry.EntryGrabbed.subscribe(this, [this](auto&) { dropZone_->setColliderEnabled(true); });
    entry.EntryDropped.subscribe(this, &BreedingMenuScript::monsterList_ElementDropped);
    entry.EntryReturned.subscribe(this, [this](BreedingEntry& home) { home.SetActive(!isKindChosen(home)); });
    entry.dropSprite->ElementClicked.subscribe(this, [this, &entry] { tapped(entry); });
  }
  grid->reposition();
}

void BreedingMenuScript::setOthersActive(const BreedingEntry& entry, bool active) {
  for (BreedingEntry* other : grid->object().allInChildren<BreedingEntry>()) {
    if (other == &entry || other->monster->getMonsterStatic() != entry.monster->getMonsterStatic()) continue;
    other->SetActive(active && canBreed(*other->monster));
  }
}

// --- the nest

bool BreedingMenuScript::canBreed(const Monster& monster) {
  return singsDuets(monster) && !monster.isBusy() && isOldEnough(monster);
}

std::vector<BreedingEntry*> BreedingMenuScript::chosen() const {
  std::vector<BreedingEntry*> entries;
  for (const Ref<SceneObject>& slot : dropPoints) {
    if (const DraggableUIElement* picture = pictureIn(slot))
      entries.push_back(&picture->MParent()->require<BreedingEntry>());
  }
  return entries;
}

SceneObject* BreedingMenuScript::freePlace() const {
  const auto slot = std::ranges::find_if(
      dropPoints, [](const Ref<SceneObject>& point) { return point && !pictureIn(point); });
  return slot == dropPoints.end() ? nullptr : slot->get();
}

void BreedingMenuScript::monsterList_ElementDropped(BreedingEntry& entry) {
  const DraggableUIElement& picture = *entry.dropSprite;
  if (picture.isLifted()) place(entry, picture.IsOver(dropZone_->object()));  // otherwise the list scrolled
}

// Who taps wants the same as who drags. Whoever is grey stays at home; the young say why.
void BreedingMenuScript::tapped(BreedingEntry& entry) {
  if (entry.dropSprite->isLifted()) return;
  if (!isOldEnough(*entry.monster)) return showLevelNotice();
  if (!entry.canBeLifted()) return;
  entry.dropSprite->Take();
  place(entry, true);
}

void BreedingMenuScript::place(BreedingEntry& entry, bool isOver) {
  DraggableUIElement& picture = *entry.dropSprite;
  dropZone_->setColliderEnabled(false);
  if (isOver && putIntoNest(entry)) return setOthersActive(entry, false);
  picture.ReturnToOrigin(false);
  if (!isOver) setOthersActive(entry, true);
}

bool BreedingMenuScript::isKindChosen(const BreedingEntry& entry) const {
  return std::ranges::any_of(chosen(), [&](const BreedingEntry* other) {
    return other != &entry && other->monster->getMonsterStatic() == entry.monster->getMonsterStatic();
  });
}

bool BreedingMenuScript::putIntoNest(BreedingEntry& entry) {
  SceneObject* slot = freePlace();
  if (!slot || isKindChosen(entry)) return false;  // a second finger may hold another of its kind
  DraggableUIElement& picture = *entry.dropSprite;
  picture.SettleIn(*slot);
  picture.Scale(nestScale_);
  return true;
}

void BreedingMenuScript::showLevelNotice() {
  levelNotificationLabel_->setText(VykLocalization::getString(
      "NOTIFICATION_MIN_BREED_LEVEL", {{"{MIN_BREEDING_LEVEL}", std::to_string(tuning().minBreedLevel)}}));
  levelTwoNotification_->object().setActive(true);
  levelTwoNotification_->object().require<Animator>().setTrigger("Enter");
}

// --- breeding

std::int32_t BreedingMenuScript::groundId() const { return target->require<UIGameEntity>().InstanceId(); }

void BreedingMenuScript::BreedMonsters() {
  const std::vector<BreedingEntry*> pair = chosen();
  if (pair.size() == 2) return breed(pair[0]->monster->instanceId, pair[1]->monster->instanceId);
  UIManager::Instance()->DisplayNotification("NOTIFICATION_BREEDING_NEED_MONSTERS");
}

void BreedingMenuScript::breed(std::int32_t first, std::int32_t second) {
  if (isClosing() || !target) return;
  if (act<GameBreederBreed>({}, groundId(), first, second)) CloseMenu();
}

void BreedingMenuScript::ShowRetryBreedingConfirmation() {
  if (isClosing() || !target) return;
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const auto* last = player.info.getLastBreedingCombination(groundId());
  if (!last) return;
  const MonsterPtr first = findMonster(player, last->monsterId1),
                   second = findMonster(player, last->monsterId2);
  if (!first || !second) return;
  const auto manager = UIManager::Instance();
  auto* popup = manager->PushMenu<RetryBreedConfirmationScript>("menu_popup_retry_breed",
                                                                manager->frontPopupRoot.get());
  if (!popup) return;
  popup->Init(*first, *second);
  popup->ConfirmationSubmitted.subscribe(this, [this, a = first->instanceId, b = second->instanceId](
                                                   auto&, const ConfirmationEventArgs& answer) {
    if (answer.confirmed) breed(a, b);
  });
}

}  // namespace quav
