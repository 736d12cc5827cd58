#include "island/structures/ui_mission_structure.h"

#include "client/game_server_state.h"
#include "commands/crafting/collecting.h"
#include "commands/entities/favorites.h"
#include "engine/scene/template.h"
#include "island/grid/grid.h"
#include "localization/vyk_localization.h"
#include "model/player/entities/structure.h"
#include "model/player/player_state.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/popups/confirmation_script.h"
#include "ui/popups/reward_item_popup_script.h"

namespace quav {
namespace {

// These come out of the player's stock.
bool needsPlace(const InventoryEntity& reward) {
  const EntityType type = reward.getItemCategory();
  return type == EntityType::DECORATION || type == EntityType::STRUCTURE || type == EntityType::MONSTER;
}

}  // namespace

void UIMissionStructure::describe(TypeBuilder<UIMissionStructure>& type) {
  type.base<UIStructure>();
  type.fields<&UIMissionStructure::rewardMenu_, &UIMissionStructure::hudFeature_,
              &UIMissionStructure::asksBeforePlacing_>();
}

bool UIMissionStructure::isOnMission() const {
  return structure() && structure()->craftingQueue.internalQueueCount() > 0;
}

void UIMissionStructure::DisplayMenu() {
  if (!isOnMission()) UIStructure::DisplayMenu();
}

void UIMissionStructure::UpdateCraftingProgress() {
  UIStructure::UpdateCraftingProgress();
  const bool isDone = !GameServerState::Instance().isVisiting() && finished(0);
  HudPort::current().ShowFeature(hudFeature_, isDone);
}

void UIMissionStructure::OnDestroyed() {
  HudPort::current().ShowFeature(hudFeature_, false);
  UIStructure::OnDestroyed();
}

// --- what comes of it

void UIMissionStructure::CollectRewards() {
  GameServerState& game = GameServerState::Instance();
  const auto preview = game.command<GameCraftQueueCollect>(InstanceId(), 0);
  game.applyBestOffer(*preview);
  const auto manager = UIManager::Instance();
  auto* popup = manager->PushMenu<RewardItemPopupScript>(rewardMenu_, manager->frontPopupRoot.get());
  if (!popup) return;
  ActiveMenu = popup->object();
  popup->target = object();
  popup->Init(preview->reward(*game.activePlayer));
  popup->OnConfirmed.subscribe(this, &UIMissionStructure::ForceCollectRewards);
}

void UIMissionStructure::ForceCollectRewards() {
  const auto done = act<GameCraftQueueCollect>({.showsGains = false}, InstanceId(), 0);
  if (!done) return;
  GameServerState& game = GameServerState::Instance();
  game.tryCommand(game.command<GameEntityRefreshFavorite>(0));
  grid->DeselectEntity();
  OnCraftCollect(*this, done.rewards);
  UpdateCraftingProgress();
  startRoutine(payOut(done.rewards));
}

// Items fly to the HUD one after another. Then what belongs on the island comes into the player's hand; what
// they don't place stays in their stock.
Routine<> UIMissionStructure::payOut(InventoryEntityList rewards) {
  constexpr double oneAfterAnother = 0.2, beforeQuestion = 0.5;
  const auto things = std::ranges::stable_partition(
      rewards, [](const InventoryEntityPtr& reward) { return !needsPlace(*reward); });
  const InventoryEntityList won(things.begin(), things.end());
  rewards.erase(things.begin(), things.end());
  for (const InventoryEntityPtr& item : rewards) {
    HudPort::current().ItemsGained({{{item}, &object()}});
    co_await seconds(oneAfterAnother);
  }
  for (const InventoryEntityPtr& thing : won) {
    const EntityStatic& entry = *thing->entity;
    if (asksBeforePlacing_ && thing->getItemCategory() == EntityType::DECORATION) {
      if (rewards.size() > 1) co_await seconds(beforeQuestion);
      if (!co_await confirm(VykLocalization::getString("CONFIRMATION_PLACE_WON"))) continue;
    }
    const GridObject* here = GridObj();
    if (!here) co_return;
    const ObjectPlacementArgs placed = co_await grid->letPlace(entry, here->gridChunk.get(), here->cell);
    if (placed.Confirmed) grid->PurchaseNewEntity(placed);
  }
}

}  // namespace quav
