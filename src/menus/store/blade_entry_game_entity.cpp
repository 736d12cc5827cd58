#include "menus/store/blade_entry_game_entity.h"

#include "base/containers.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "commands/crafting/queueing.h"
#include "commands/entities/buying_entities.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "menus/store/sale_tag.h"
#include "menus/store/shop_items.h"
#include "menus/store/shop_price.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_gene.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/prices.h"
#include "model/rules/recipes.h"
#include "model/rules/roles.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"

namespace quav {

void BladeEntryGameEntity::describe(TypeBuilder<BladeEntryGameEntity>& type) {
  type.base<Component>();
  type.needs<&BladeEntryGameEntity::objectSprite, &BladeEntryGameEntity::itemName_,
             &BladeEntryGameEntity::lockedName_, &BladeEntryGameEntity::itemCount_,
             &BladeEntryGameEntity::countContainer_, &BladeEntryGameEntity::newItemNotification_,
             &BladeEntryGameEntity::price_, &BladeEntryGameEntity::saleTag_,
             &BladeEntryGameEntity::costumeTag_, &BladeEntryGameEntity::geneGrid_,
             &BladeEntryGameEntity::geneTemplate_>();
  type.operation("OnCostumePressed", &BladeEntryGameEntity::OnCostumePressed);
}

std::shared_ptr<GameEntityBuy> BladeEntryGameEntity::GenerateCommand(const EntityStatic& entry,
                                                                     std::int32_t islandId) {
  const GameServerState& game = GameServerState::Instance();
  auto command = game.command<GameEntityBuy>(entry.databaseId, islandId, 0, 0, 0, false);
  game.applyBestOffer(*command);
  return command;
}

void BladeEntryGameEntity::OnCreated() {
  objectSprite->ElementClicked.subscribe(this, &BladeEntryGameEntity::select);
  saleTag_->OfferStatusChanged.subscribe(this, [this] { OfferEnded(); });
  costumeTag_->OfferStatusChanged.subscribe(this, [this] { OfferEnded(); });
}

void BladeEntryGameEntity::select() {
  if (showInfo && entityStatic) Selected(*entityStatic);
}

// --- what it shows

void BladeEntryGameEntity::Init(const ShopItem& item, int owned) {
  SetLocked(false);
  entityStatic = item.entry;
  objectSprite->entityStatic = item.entry;
  objectSprite->promised = item.command;
  showInfo = true;
  object().setName(item.entry->entityName);
  itemName_->setText(nameOf(*item.entry));
  itemName_->setEffectColor({0.3f, 0.01f, 0.02f, 1});
  lockedName_->setText("");
  countContainer_->setActive(false);
  costumeTag_->object().setActive(false);
  const PlayerOptions& options = playerOptions();
  newItemNotification_->setActive(contains(options.newEntities, item.entry));

  auto& picture = objectSprite->object().require<SpriteWidget>();
  picture.setEnabled(true);
  const auto* monster = dynamic_cast<const MonsterStatic*>(item.entry);
  const bool isAdult = monster && !monster->AdultIconRef.isNull() &&
                       GameStateManager::Instance().GetCurrentIslandId() != coreIslandId();
  showPicture(picture, isAdult ? monster->AdultIconRef : item.entry->IconRef);

  price_->Show(*item.entry, *item.command);
  saleTag_->DisplayOffer(*item.entry, *item.command);
  const auto* decoration = dynamic_cast<const DecorationStatic*>(item.entry);
  showGenes(monster      ? monster->getSortedGenes()
            : decoration ? decoration->getSortedGenes()
                         : std::vector<const MonsterGene*>(),
            *geneTemplate_, *geneGrid_);
  if (monster) showMonster(item, owned);
  SetLocked(!item.isWithinReach || item.isAtLimit);
  if (item.isAtLimit) explainLimit();
}

// Those that never hatched here are new, and of the others it tells how many there are.
void BladeEntryGameEntity::showMonster(const ShopItem& item, int owned) {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const RecipeStatic* hatching = findMonsterRecipe(item.entry->databaseId);
  if (hatching) {
    const bool isNew = item.isWithinReach && player.inventory.count(hatching->databaseId) == 0;
    newItemNotification_->setActive(isNew);
    countContainer_->setActive(!isNew && owned > 0);
    itemCount_->setText(std::to_string(owned));
  }
  if (!item.hasCostumeTag) return;
  const auto costume = costumeOnOffer(*item.entry);
  const auto* recipe = costume ? findDefinition<RecipeStatic>(costume->recipeId) : nullptr;
  if (recipe) costumeTag_->DisplayOffer(*recipe, *costume);
}

// --- locks

void BladeEntryGameEntity::SetLocked(bool locked) {
  if (std::exchange(isLocked_, locked) == locked) return;
  setDarkened(object(), locked, 0.5f);
  objectSprite->object().require<Collider>().setEnabled(!locked);
  price_->object().setActive(!locked);
  if (!locked) return itemName_->setEffectColor({0.21f, 0.33f, 0.1f, 1});
  saleTag_->object().setActive(false);
  if (GameServerState::Instance().activePlayer->info.level >= entityStatic->level) return;
  itemName_->setText("[FF0000]" +
                     VykLocalization::getString("LABEL_MAP_ENTRY_UNLOCK_LEVEL",
                                                {{"{UNLOCK_LEVEL}", std::to_string(entityStatic->level)}}));
  itemName_->setEffectColor({0.5f, -0.5f, -0.5f, 0.5f});
  lockedName_->setText(nameOf(*entityStatic));
}

void BladeEntryGameEntity::explainLimit() {
  const auto& structure = dynamic_cast<const StructureStatic&>(*entityStatic);
  price_->object().setActive(true);
  price_->Refuse(VykLocalization::getString("LABEL_LIMIT_MET",
                                            {{"{LIMIT_NUM}", std::to_string(structure.maxPerIsland)}}));
}

void BladeEntryGameEntity::OnCostumePressed() {
  const auto& grid = GameStateManager::Instance().grid;
  const EntityStatic* trunk = tuning().costumeTrunk.Object();
  if (!grid || !trunk) return;
  const auto trunks = findEntities(*GameServerState::Instance().activePlayer, *trunk, coreIslandId());
  if (!trunks.empty()) grid->AttemptSelectEntity(grid->view(trunks.front()->instanceId));
}

}  // namespace quav
