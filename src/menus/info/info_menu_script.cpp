#include "menus/info/info_menu_script.h"

#include <algorithm>

#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "commands/entities/settings.h"
#include "engine/animator/animator.h"
#include "engine/scene/scene.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/text/text_input.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_collider.h"
#include "island/camera_scroller.h"
#include "island/entities/entity_stats.h"
#include "island/entities/ui_monster.h"
#include "island/entities/ui_placeholder.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "menus/context/contextbar_functions.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/game_static_state.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/entities/monster.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"
#include "ui/popups/missing_costume_script.h"
#include "ui/popups/notification_script.h"
#include "ui/widgets/fitted_animation.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void InfoMenuScript::describe(TypeBuilder<InfoMenuScript>& type) {
  using Menu = InfoMenuScript;
  type.base<MenuScript>();
  type.fields<&Menu::heightOfOthers_>();
  type.needs<&Menu::objectTitle_, &Menu::objectDescription_, &Menu::objectSprite_, &Menu::objectSubsprite_,
             &Menu::pencilSprite_, &Menu::objectAnim_, &Menu::statPage_, &Menu::monsterGenes_,
             &Menu::islandList_, &Menu::islandFrame_, &Menu::statCostume_, &Menu::toggleCostume_,
             &Menu::nameInput_, &Menu::statTemplate_, &Menu::monsterGeneTemplate_,
             &Menu::islandEntryTemplate_>();
  type.operation("RequestNameChange", &Menu::RequestNameChange);
  type.operation("OnCostumeValueChange", &Menu::OnCostumeValueChange);
}

UIGameEntity* InfoMenuScript::selected() const { return target ? target->get<UIGameEntity>() : nullptr; }
UIGameEntity* InfoMenuScript::view() const {
  const auto* placeholder = dynamic_cast<const UIPlaceholder*>(selected());
  return placeholder && placeholder->replacingEntity() ? placeholder->replacingEntity() : selected();
}
UIMonster* InfoMenuScript::monsterView() const { return dynamic_cast<UIMonster*>(view()); }
const Monster* InfoMenuScript::monster() const { return monsterView() ? monsterView()->monster() : nullptr; }

// --- coming and going

void InfoMenuScript::Init() {
  MenuScript::Init();
  if (!view() || !view()->staticData) return CloseMenu();
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  const auto* kind = dynamic_cast<const MonsterStatic*>(view()->staticData);
  objectTitle_->setText(monster() ? monster()->name : view()->EntityName());
  objectDescription_->setText(kind && island != coreIslandId()
                                  ? VykLocalization::getString(kind->getDescription(island))
                                  : view()->staticData->GetCompleteDescription());
  showPreview();
  fillStats();
  for (SceneObject* part : {&nameInput_->object(), islandFrame_.get(), statCostume_.get()}) {
    part->setActive(false);
  }
  objectSubsprite_->object().setActive(false);
  if (monster()) return showMonster(*monsterView());
  // There is less to tell.
  Widget& frame = object().find("Frame")->require<Widget>();
  frame.object().transform().setPosition({0, static_cast<float>(frame.height() - heightOfOthers_) / 2, 0});
  frame.setSize({frame.width(), heightOfOthers_});
}

void InfoMenuScript::OnStarted() {
  MenuScript::OnStarted();
  if (!isClosing()) HudPort::current().Disable();
}

// The view's selection ends with what was asked about it.
void InfoMenuScript::CloseMenu() {
  if (selected() && selected()->IsSelected()) selected()->grid->DeselectEntity();
  if (!isClosing()) MenuScript::CloseMenu();
}

void InfoMenuScript::AndroidBackPressed() {
  const Ref<UIGameEntity> shown = selected();
  MenuScript::AndroidBackPressed();
  if (shown && shown->grid) shown->grid->AttemptSelectEntity(shown.get());
}

void InfoMenuScript::Pop() {
  const bool wears = toggleCostume_->value();
  if (monster() && statCostume_->isActive() && wears != startingCostumeValue_) {
    Log::info("Updating costume value");
    if (act<GameEntityCostumeChange>({}, monster()->instanceId, wears)) monsterView()->SetCostume(wears);
  }
  if (animator) animator->setBool("HasIslands", islandFrame_->isActive());  // which leave first
  MenuScript::Pop();
  HudPort::current().ShowDefault();
  HudPort::current().Enable();
}

// --- what it is

void InfoMenuScript::showPreview() {
  std::shared_ptr<AnimData2D> animation = view()->GetDefaultAnim();
  const AnimRenderer2D* renderer = view()->GetAnimRenderer();
  if (!animation && renderer) animation = renderer->AnimData();
  objectAnim_->SetAnimData(animation, view()->staticData);
  objectSprite_->object().setActive(!animation);
  if (!animation) showPicture(*objectSprite_, view()->staticData->IconRef);
}

void InfoMenuScript::fillStats() {
  for (const Stat stat : view()->statEntries) {
    const auto text = statOf(*view(), stat);
    if (!text) continue;
    SceneObject& row = statTemplate_->copy(scene(), &statPage_->object());
    row.find("Caption")->require<Label>().setText(VykLocalization::getString(text->title) + ":");
    auto& result = row.find("Result")->require<Label>();
    result.setText(text->result);
    row.find("Currency")->setActive(text->currency);
    if (!text->currency) continue;
    showPicture(row.find("Currency")->require<SpriteWidget>(), text->currency->IconRef);
    ApplyProperties(text->currency->fontProperties, result);
  }
  statPage_->reposition();
}

void InfoMenuScript::showMonster(const UIMonster& shown) {
  objectSubsprite_->object().setActive(shown.kind().Egg != nullptr);
  objectSubsprite_->setSprite(shown.kind().Egg);
  showGenes(shown.kind().getSortedGenes(), *monsterGeneTemplate_, *monsterGenes_);

  nameInput_->object().setActive(true);
  nameInput_->setCharacterLimit(MAX_NAME_LENGTH);
  nameInput_->setDefaultText(monster()->name);
  nameInput_->setValue(monster()->name);

  if (GameStateManager::Instance().GetCurrentIslandId() != coreIslandId()) return;
  fillIslands(shown);
  if (!monster()->CostumeUnlockRequirement()) return;
  statCostume_->setActive(true);
  startingCostumeValue_ = shown.IsWearingCostume();
  toggleCostume_->setValueSilently(startingCostumeValue_);
}

void InfoMenuScript::fillIslands(const UIMonster& shown) {
  std::vector<const IslandDataContainer*> islands;
  for (const auto& island : GameServerState::Instance().getStaticData()->islandContainers) {
    const std::int32_t id = island->getDatabaseID();
    const bool isElsewhere = id != coreIslandId() && (!limboIsland() || id != limboIsland()->getDatabaseID());
    if (isElsewhere && shown.kind().isValidIsland(id)) islands.push_back(island.get());
  }
  std::ranges::stable_sort(islands, {}, [](const auto* island) { return island->IslandInfo->teleportLevel; });
  for (const IslandDataContainer* island : islands) {
    SceneObject& entry = islandEntryTemplate_->copy(scene(), &islandList_->object());
    showPicture(entry.find("Icon")->require<SpriteWidget>(), island->Icon);
    entry.find("Title")->require<Label>().setText(VykLocalization::getString(island->IslandInfo->islandName));
    auto& level = entry.find("Level")->require<Label>();
    level.setText(VykLocalization::getString(
        "LABEL_TELEPORT_ENTRY_MONSTER_LEVEL",
        {{"{TELEPORT_MONSTER_LEVEL}", std::to_string(island->IslandInfo->teleportLevel)}}));
    // Nobody hops up to the stars, however much they have grown.
    level.object().setActive(island->IslandInfo.get() != zodiacIsland());
  }
  islandFrame_->setActive(!islands.empty());
  islandList_->reposition();
}

// --- its name

void InfoMenuScript::RequestNameChange(std::string name) {
  if (!monster()) return;
  nameInput_->dropFocus();
  if (!name.empty() && name != monster()->name && !refusesBadWords(name)) {
    Log::info("Requesting name change: {}", name);
    act<GameEntityRename>({}, monster()->instanceId, std::optional(name));
  }
  objectTitle_->setText(monster()->name);
  nameInput_->setDefaultText(monster()->name);
  nameInput_->setValue(monster()->name);
}

// --- its costume

void InfoMenuScript::OnCostumeValueChange(bool wears) {
  if (!monster()) return;
  if (wears != startingCostumeValue_ && monster()->isBusy()) {
    UIManager::Instance()->DisplayNotification(
        VykLocalization::getString("ERROR_EXPLORING_WONDERMINE", {{"{MONSTER_NAME}", monster()->name}}));
    return toggleCostume_->setValueSilently(startingCostumeValue_);
  }
  if (monster()->getCostumeUnlocked()) {
    const auto& looks = monsterView()->MonsterIsland();
    if (looks) objectAnim_->SetAnimData(looks->GetDefaultAnimation(wears), view()->staticData);
  } else if (wears) {
    toggleCostume_->setValueSilently(false);
    explainCostume();
  }
}

UIGameEntity* InfoMenuScript::costumeTrunk() const {
  for (UIGameEntity* built : view()->grid->all<UIGameEntity>()) {
    if (built->staticData && built->EntityId() == tuning().costumeTrunk.Id()) return built;
  }
  return nullptr;
}

// Under which the trunk would make the costume now.
const Offer& InfoMenuScript::offerFor(const RecipeStatic& costume, const UIGameEntity& trunk) {
  const GameServerState& game = GameServerState::Instance();
  const auto craft = game.command<GameCraftQueueAdd>(trunk.InstanceId(), costume.getDatabaseID());
  game.applyBestOffer(*craft);
  return craft->offer();
}

// Where the costume comes from.
void InfoMenuScript::explainCostume() {
  const auto manager = UIManager::Instance();
  const RecipeStatic* recipe = findCostumeRecipe(monster()->CostumeUnlockRequirement()->getDatabaseID());
  const UIGameEntity* trunk = costumeTrunk();
  NotificationScript* popup = nullptr;
  if (!trunk) {
    popup = manager->DisplayNotification("ERROR_COSTUME_TRUNK_MISSING");
  } else if (recipe &&
             (!recipe->isLocked || offerFor(*recipe, *trunk).hasValidEntity(recipe->getDatabaseID()))) {
    popup = manager->DisplayMissingCostume(
        VykLocalization::getString("ERROR_UNABLE_TO_EQUIP_COSTUME", {{"{MONSTER_NAME}", monster()->name}}),
        *recipe);
  } else {
    popup = manager->DisplayNotification("ERROR_COSTUME_UNAVAILABLE");
  }
  if (popup) {
    popup->NotificationDismissed.subscribe(this,
                                           [this](auto&) { NotificationPopup_NotificationDismissed(); });
  }
}

// Takes the player to where it can be had, or can be for a while.
void InfoMenuScript::NotificationPopup_NotificationDismissed() {
  const EntityStatic* costume = monster() ? monster()->CostumeUnlockRequirement() : nullptr;
  if (!costume) return;
  const Ref<UIMonster> wearer = monsterView();
  const Ref<Grid> island = wearer->grid;
  if (costume->getCount() > 0) {
    CloseMenu();
    island->AttemptSelectEntity(wearer.get(), false, false);
    return wearer->ShowGiftMenu();
  }
  if (UIGameEntity* trunk = costumeTrunk()) {
    const RecipeStatic* recipe = findCostumeRecipe(costume->getDatabaseID());
    if (!recipe) return;
    const Offer& offer = offerFor(*recipe, *trunk);
    const EventTimer window = offer.PersonalValidTime();
    const bool isOnOffer = offer.hasValidEntity(recipe->getDatabaseID()) && window.end.isValid() &&
                           window.secondsRemaining() >= 1;
    if (!isOnOffer) return;
    island->AttemptSelectEntity(trunk);
    if (CameraScroller* camera = CameraScroller::main(scene())) {
      camera->FocusOn(trunk->object(), Vec2(0), 0.4f, 1);
    }
  } else if (const StructureStatic* sold = tuning().costumeTrunk; sold && !sold->getIsLocked(nullptr)) {
    BuyMonster(GameStateManager::Instance().GetCurrentIslandId(), sold->getDatabaseID());
  }
}

}  // namespace quav
