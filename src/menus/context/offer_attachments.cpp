#include "menus/context/offer_attachments.h"

#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/entities/moving.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "island/game_state_manager.h"
#include "island/structures/ui_structure.h"
#include "localization/vyk_localization.h"
#include "menus/context/context_bar_script.h"
#include "menus/context/contextbar_functions.h"
#include "menus/starchart/zodiac_star_chart_menu_script.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/islands/island_static.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/spinner_board_static.h"
#include "model/game/server_command.h"
#include "model/player/entities/monster.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "model/player/spinner_board_progress.h"
#include "model/rules/coupons.h"
#include "model/rules/roles.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {
namespace {

PlayerState& player() { return *GameServerState::Instance().activePlayer; }

InventoryEntityPtr firstOf(const InventoryEntityList& items) {
  return items.empty() ? nullptr : items.front();
}

std::shared_ptr<ServerCommand> upgradeOfSelected() {
  const auto* structure = dynamic_cast<const UIStructure*>(SelectedEntity());
  return structure ? structure->UpgradeCommand() : nullptr;
}

}  // namespace

// --- upgrades

void UpgradeButtonAttachment::describe(TypeBuilder<UpgradeButtonAttachment>& type) {
  type.base<ContextButtonAttachment>();
  type.needs<&UpgradeButtonAttachment::label_>();
}

void UpgradeButtonAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  const auto* structure = dynamic_cast<const UIStructure*>(SelectedEntity());
  const auto* definition = structure ? dynamic_cast<const StructureStatic*>(structure->staticData) : nullptr;
  const bool canGrow = upgradeOfSelected() != nullptr, isGrowing = structure && structure->isGrowing();
  const bool isHighest = definition && structure->structure()->getLevel() >= definition->maxLevel;
  if (definition && (definition->maxLevel == 1 || !(canGrow || isGrowing || isHighest)))
    return contextBar.SetButtonVisible(button.object().name(), false);
  placeInCorner(button);
  object().setActive(!canGrow && !isGrowing);
  button.SetEnabled(canGrow);
}

void SaleAttachment::describe(TypeBuilder<SaleAttachment>& type) {
  type.base<PriceAttachment>();
  type.needs<&SaleAttachment::regularLabel_>();
}

void SaleAttachment::Init(ContextBarScript&, ContextBarButtonScript& button) {
  const auto upgrade = upgradeOfSelected();
  if (!upgrade || upgrade->offer().isDefaultOffer()) return object().setActive(false);
  show(button, firstOf(upgrade->cost(player())));
  upgrade->setOffer(defaultOffer());
  const InventoryEntityPtr regular = firstOf(upgrade->cost(player()));
  if (regular) regularLabel_->setText("[s]" + std::to_string(regular->count) + "[/s]");
}

// --- the star chart

void SpinPriceAttachment::Init(ContextBarScript&, ContextBarButtonScript& button) {
  button_ = button;
  zodiacMenu_ = UIManager::Instance()->FindActiveMenuOfType<ZodiacStarChartMenuScript>();
  if (zodiacMenu_) zodiacMenu_->OnSpinCommandUpdated.subscribe(this, [this](const auto&) { Refresh(); });
  Refresh();
}

void SpinPriceAttachment::Refresh() {
  const auto spin = zodiacMenu_ ? zodiacMenu_->spinCommand : nullptr;
  if (!spin) return object().setActive(false);
  const InventoryEntityPtr price = firstOf(spin->cost(player()));
  show(*button_, price ? price : std::make_shared<InventoryEntity>(SpinnerSpinID(), 1));
  currencySprite_->object().setActive(price != nullptr);
  if (price) return;
  currencyLabel_->setText(VykLocalization::getString("IAP_FREE_COST"));
  Transform& place = object().transform();  // the word takes that of the picture, too
  place.setPosition(place.position() - Vec3(currencyLabel_->object().transform().position().x, 0, 0));
}

void ZodiacBuyAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  contextBar_ = contextBar;
  button_ = button;
  GameServerState::Instance().StarChartBoardUpdated.subscribe(this, [this] {
    refresh();
    contextBar_->RefreshButtons();
  });
  refresh();
}

void ZodiacBuyAttachment::refresh() {
  const auto board = player().getActiveBoardProgress();
  const SpinnerBoardStatic* definition = board ? board->getStaticData() : nullptr;
  const EntityStatic* prize = definition && definition->prizes.size() == 1
                                  ? findDefinition<EntityStatic>(definition->prizes.front().prizeId)
                                  : nullptr;
  const InventoryEntityPtr price =
      prize && zodiacIsland() ? firstOf(prize->getCost(zodiacIsland()->databaseId)) : nullptr;
  const bool isForSale = price && (isCoins(*price) || isDiamonds(*price));
  contextBar_->SetButtonVisible(button_->object().name(), isForSale);
  // On narrow screens more buttons would cover the large one for the dice.
  contextBar_->SetButtonVisible(ZodiacStarChartMenuScript::rollDiceButton, !isForSale);
  if (!isForSale) return;
  show(*button_, price);
  currencyLabel_->setText(groupedNumber(price->count));
  if (const auto* monster = dynamic_cast<const MonsterStatic*>(prize)) {
    button_->setLooks(monster->entityName, monster->Egg);
  }
}

// --- monsters

void CostumeAvailableAttachment::describe(TypeBuilder<CostumeAvailableAttachment>& type) {
  type.base<ContextButtonAttachment>();
  type.needs<&CostumeAvailableAttachment::costumeSprite_>();
}

void CostumeAvailableAttachment::Init(ContextBarScript&, ContextBarButtonScript& button) {
  const UIGameEntity* view = SelectedEntity();
  const auto* monster = view ? dynamic_cast<const Monster*>(view->InstanceItem().get()) : nullptr;
  const EntityStatic* needed = monster ? monster->CostumeUnlockRequirement() : nullptr;
  const bool isAvailable =
      needed && !monster->getCostumeUnlocked() && player().inventory.count(needed->databaseId) > 0;
  object().setActive(isAvailable);
  if (!isAvailable) return;
  placeInCorner(button);
  showPicture(*costumeSprite_, needed->IconRef);
}

void EntityStoreAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  const UIGameEntity* view = SelectedEntity();
  const WorldEntityPtr item = view ? view->InstanceItem() : nullptr;
  const bool isOnChart =
      zodiacIsland() && GameStateManager::Instance().GetCurrentIslandId() == zodiacIsland()->databaseId;
  // Decorations can't be sold: up there, too, nothing else makes room again.
  const bool mayLeave = !isOnChart || (item && item->getObjectType() == EntityType::DECORATION);
  const bool canBeStored = item && !item->inLimbo() && !player().inStorage(*item) && mayLeave;
  if (!canBeStored) contextBar.SetButtonVisible(button.object().name(), false);
}

void EntityMoveAttachment::Init(ContextBarScript& contextBar, ContextBarButtonScript& button) {
  const UIGameEntity* view = SelectedEntity();
  const WorldEntityPtr item = view ? view->InstanceItem() : nullptr;
  if (item && GameEntityMove::isMovable(*item) != ValidationCode::SUCCESS)
    contextBar.SetButtonVisible(button.object().name(), false);
}

}  // namespace quav
