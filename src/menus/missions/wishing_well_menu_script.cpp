#include "menus/missions/wishing_well_menu_script.h"

#include "client/game_server_state.h"
#include "commands/exploring/missions.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"
#include "media/sounds/audio_manager.h"
#include "menus/store/sale_tag.h"
#include "model/catalogue/all_data.h"
#include "model/catalogue/entities/structure_static.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {
namespace {

GameEntitySaleTag& saleTagOf(const UIEntityEntry& entry) {
  return *entry.object().getInChildren<GameEntitySaleTag>(Inactive::include);
}

}  // namespace

void WishingWellMenuScript::Populate() {
  const auto* well = dynamic_cast<const StructureStatic*>(target->require<UIGameEntity>().staticData);
  for (const RecipeStatic* recipe : well ? well->recipeBook.recipes : std::vector<RecipeStaticDbRef>()) {
    if (!recipe || recipe->requirements.empty()) continue;
    const std::int32_t id = recipe->getDatabaseID();
    auto& entry = addItem(*grid_, *recipe->requirements.front(), nameOf(*recipe), id);
    showPrice(entry, id);
    saleTagOf(entry).OfferStatusChanged.subscribe(this, [this, &entry, id] { showPrice(entry, id); });
    const auto markLacking = [&entry] { entry.SetWarningQuantity(entry.entityStatic->getCount()); };
    markLacking();
    GameServerState::Instance().CommandExecuted.subscribe(
        &entry, [markLacking](const ServerCommand&) { markLacking(); });
  }
}

// As the best offer makes it, which may end while the menu is open.
void WishingWellMenuScript::showPrice(UIEntityEntry& entry, std::int32_t recipeId) {
  GameServerState& game = GameServerState::Instance();
  const auto wish = commandFor(recipeId);
  game.applyBestOffer(*wish);
  entry.SetQuantity(wish->cost(*game.activePlayer).front()->count);
  saleTagOf(entry).DisplayOffer(*entry.entityStatic, *wish);
}

std::shared_ptr<ServerCommand> WishingWellMenuScript::commandFor(std::int32_t recipeId) const {
  return GameServerState::Instance().command<GameMakeAWish>(structureId(), recipeId);
}

void WishingWellMenuScript::begun(std::int32_t /*recipeId*/) {
  if (const auto& data = AllData::Instance())
    AudioManager::PlaySound(data->menuData.SoundPurchase, AudioManager::SoundContext::ANY);
}

MissionMenuScript::Mission WishingWellMenuScript::missionWith(std::int32_t recipeId) const {
  const auto& recipe = requireDefinition<RecipeStatic>(recipeId);
  Mission mission{.rewards = sureFinds(recipe), .seconds = recipe.baseTime, .level = recipe.level};
  const auto odds = lootOdds(recipe, nullptr);
  mission.rewards.insert(mission.rewards.end(), odds.begin(), odds.end());
  return mission;
}

}  // namespace quav
