#include "menus/store/blade_info_screen_script.h"

#include "base/log.h"
#include "client/game_server_state.h"
#include "commands/entities/buying_entities.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/button.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/grid.h"
#include "island/placing.h"
#include "localization/vyk_localization.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/shop_price.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/game/validation_code.h"
#include "model/player/player_state.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"
#include "ui/core/menu_script.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fitted_animation.h"

namespace quav {
namespace {

std::int32_t shownIsland() { return GameStateManager::Instance().GetCurrentIslandId(); }

// The grid runs it: the shop closes meanwhile.
Routine<> buy(Grid& grid, const EntityStatic& entry, std::shared_ptr<const ServerCommand> promised) {
  if (!co_await putIntoHand(grid, entry, entry.getType() != EntityType::MONSTER)) co_return;
  grid.whenPlaced(grid, [&grid, promised](const ObjectPlacementArgs& placed) {
    grid.PurchaseNewEntity(placed, promised);
  });
}

}  // namespace

void BladeInfoScreenScript::describe(TypeBuilder<BladeInfoScreenScript>& type) {
  type.base<Component>();
  type.needs<&BladeInfoScreenScript::entityName_, &BladeInfoScreenScript::entityDesc_,
             &BladeInfoScreenScript::price_, &BladeInfoScreenScript::buyLabel_,
             &BladeInfoScreenScript::entitySprite_, &BladeInfoScreenScript::entityAnim_,
             &BladeInfoScreenScript::eggSprite_, &BladeInfoScreenScript::descriptionView_>();
  type.operation("Hide", &BladeInfoScreenScript::Hide);
  type.operation("BuyItem", &BladeInfoScreenScript::BuyItem);
}

void BladeInfoScreenScript::OnCreated() {
  auto& appearing = object().require<TweenAlpha>();
  appearing.onFinished.subscribe(this, [this, &appearing] {
    if (!appearing.isForward()) object().setActive(false);
  });
}

// --- what it shows

void BladeInfoScreenScript::Init(const EntityStatic& entry) {
  auto& appearing = object().require<TweenAlpha>();
  const bool isShown = object().activeSelf() && appearing.isForward();
  object().setActive(true);
  appearing.playForward();
  if (isShown && entry_ == &entry) return Refresh();
  entry_ = &entry;

  const auto* monster = dynamic_cast<const MonsterStatic*>(&entry);
  const bool isHome =
      shownIsland() == coreIslandId() || (zodiacIsland() && shownIsland() == zodiacIsland()->databaseId);
  eggSprite_->object().setActive(monster && monster->Egg && isHome);
  if (monster) eggSprite_->setSprite(monster->Egg);
  entitySprite_->object().setActive(!monster);
  entityAnim_->object().setActive(monster);
  if (monster) {
    entityAnim_->ShowMonster(*monster);
  } else {
    showPicture(*entitySprite_, entry.IconRef);
  }

  entityName_->setText(nameOf(entry));
  const bool isElsewhere = monster && shownIsland() != coreIslandId();
  entityDesc_->setText(
      VykLocalization::getString(isElsewhere ? monster->getDescription(shownIsland()) : entry.description));
  descriptionView_->resetPosition();
  Refresh();
}

void BladeInfoScreenScript::Refresh() {
  offered_ = BladeEntryGameEntity::GenerateCommand(*entry_, shownIsland());
  price_->Show(*entry_, *offered_);
  const bool isStored = isInStock(*GameServerState::Instance().activePlayer, *entry_);
  buyLabel_->setText(VykLocalization::getString(isStored ? "LABEL_PLACE" : "LABEL_BUY"));
  // What the player cannot have yet, or not once more, is there to be read about.
  const ValidationCode code = GameServerState::Instance().commandValidate(*offered_);
  const bool canBeHad = code != ValidationCode::INSUFFICIENT_LEVEL && code != ValidationCode::LIMIT_EXCEEDED;
  buyLabel_->object().getInParents<Button>()->setUsable(canBeHad, Change::atOnce);
}

void BladeInfoScreenScript::Hide() { object().require<TweenAlpha>().playBackward(); }

// --- buying

void BladeInfoScreenScript::BuyItem() {
  auto& shop = *object().getInParents<MenuScript>();
  if (shop.isClosing()) return;
  const auto& grid = GameStateManager::Instance().grid;
  if (!grid) return Log::error("ERROR: NO GRID FOUND");
  shop.CloseMenu();
  grid->startRoutine(buy(*grid, *entry_, offered_));
}

}  // namespace quav
