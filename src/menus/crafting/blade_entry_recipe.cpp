#include "menus/crafting/blade_entry_recipe.h"

#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"
#include "menus/store/sale_tag.h"
#include "model/catalogue/offer.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void BladeEntryRecipe::describe(TypeBuilder<BladeEntryRecipe>& type) {
  type.base<Component>();
  type.fields<&BladeEntryRecipe::costTemplate_>();
  type.needs<&BladeEntryRecipe::objectSprite, &BladeEntryRecipe::itemName_, &BladeEntryRecipe::quantity_,
             &BladeEntryRecipe::timeLabel_, &BladeEntryRecipe::timeIcon_, &BladeEntryRecipe::lock_,
             &BladeEntryRecipe::reducedTime_, &BladeEntryRecipe::costList_, &BladeEntryRecipe::monsterWants_,
             &BladeEntryRecipe::monsterBonus_, &BladeEntryRecipe::saleTag>();
}

std::shared_ptr<GameCraftQueueAdd> BladeEntryRecipe::Init(std::int32_t structureId,
                                                          const RecipeStatic& recipe) {
  structureId_ = structureId;
  recipeStatic = &recipe;
  object().setName(recipe.entityName);
  if (!recipe.rewards.empty()) {
    const InventoryEntity& product = *recipe.rewards.front();
    if (const EntityStatic* entry = product.entity) {
      itemName_->setText(nameOf(*entry));
      showPicture(objectSprite->object().require<SpriteWidget>(), entry->IconRef);
    }
    quantity_->object().setActive(product.count != 1);
    quantity_->setText("x" + std::to_string(product.count));
  }

  GameServerState& game = GameServerState::Instance();
  const auto command = game.command<GameCraftQueueAdd>(structureId, recipe.databaseId);
  game.applyBestOffer(*command);
  showTime(*command);
  showCosts(*command);
  saleTag->DisplayOffer(recipe, *command);
  saleTag->OfferStatusChanged.unsubscribeAll(this);
  saleTag->OfferStatusChanged.subscribe(this, [this] { Init(structureId_, *recipeStatic); });
  SetLocked(game.activePlayer->info.level < recipe.level, recipe.getIsLocked(&command->offer()));
  return command;
}

void BladeEntryRecipe::showTime(const GameCraftQueueAdd& command) {
  timeLabel_->setText(Utils::FormatTimePXNFormat(command.getCraftTime()));
  reducedTime_->setActive(command.getCraftTime() < command.getCraftTimeWithoutCoupon());
}

void BladeEntryRecipe::showCosts(GameCraftQueueAdd& command) {
  costs_ = command.cost(*GameServerState::Instance().activePlayer);
  std::erase_if(costs_, [](const InventoryEntityPtr& item) { return !item->entity.Object(); });
  costList_->object().setActive(true);  // an offer may have unlocked it
  costList_->clear();
  showRewards(*costList_, *costTemplate_, costs_);
  MarkLacking();
}

void BladeEntryRecipe::MarkLacking() {
  const auto amounts = costList_->object().allInChildren<Label>(Inactive::include);
  for (std::size_t i = 0; i < std::min(amounts.size(), costs_.size()); ++i) {
    showAffordable(*amounts[i], *costs_[i]);
  }
}

void BladeEntryRecipe::SetLocked(bool levelLocked, bool unavailable) {
  objectSprite->object().require<Collider>().setEnabled(!levelLocked);
  const bool locked = levelLocked || unavailable;
  timeIcon_->setActive(!locked);
  lock_->setActive(locked);
  if (locked) {
    const std::string white = "[FFFFFF]";  // what stands on the dark can still be read
    itemName_->setText(white + itemName_->text());
    timeLabel_->setText(white + (levelLocked ? VykLocalization::getString("STAT_TITLE_LEVEL") + " " +
                                                   std::to_string(recipeStatic->level)
                                             : VykLocalization::getString("UNAVAILABLE")));
    costList_->object().setActive(false);
    saleTag->object().setActive(false);
  }
  if (std::exchange(locked_, locked) != locked) setDarkened(object(), locked, 0.5f);
}

void BladeEntryRecipe::SetMonsterWants(MonsterWants wants) {
  monsterBonus_->setActive(!locked_ && wants == MonsterWants::favorite);
  monsterWants_->setActive(!locked_ && wants == MonsterWants::somebody);
}

}  // namespace quav
