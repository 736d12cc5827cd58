#include "menus/inventory/vault_menu_script.h"

#include <algorithm>
#include <tuple>

#include "base/text.h"
#include "client/game_server_state.h"
#include "commands/inventory/items.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "menus/hud/hud_script.h"
#include "menus/hud/vault_status_script.h"
#include "menus/inventory/trash_item_popup.h"
#include "menus/inventory/vault_entry_script.h"
#include "model/catalogue/entities/chromatic_fragment_static.h"
#include "model/catalogue/entities/seasonal_cheer_static.h"
#include "model/catalogue/player_state_static.h"
#include "model/player/player_state.h"
#include "model/rules/roles.h"
#include "ui/actions/player_action.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/entity_info.h"

namespace quav {
namespace {

// Essences, then fragments and cheers, each in the order of the catalogue; of the rest what there is most of.
auto vaultOrder(const InventoryEntityPtr& item) {
  const EntityStatic* entry = item->entity;
  const bool isEssence = tuning().isSeasonalEssence(item->getDatabaseID());
  const bool isSpecial = isEssence || dynamic_cast<const ChromaticFragmentStatic*>(entry) ||
                         dynamic_cast<const SeasonalCheerStatic*>(entry);
  return std::tuple(!isEssence, !isSpecial, isSpecial ? item->getDatabaseID() : -item->count);
}

constexpr std::string_view trashButton = "ContextButton_Vault_Trash";

}  // namespace

void VaultMenuScript::describe(TypeBuilder<VaultMenuScript>& type) {
  type.base<MenuScript>();
  type.fields<&VaultMenuScript::colors_>();
  type.needs<&VaultMenuScript::stackableItemGrid_, &VaultMenuScript::nonStackableItemGrid_,
             &VaultMenuScript::table_, &VaultMenuScript::vaultScrollView_,
             &VaultMenuScript::capacityProgressBar_, &VaultMenuScript::capacityLabel_,
             &VaultMenuScript::stackableLabel_, &VaultMenuScript::info_, &VaultMenuScript::hint_,
             &VaultMenuScript::entryTemplate_>();
  type.operation("DestroySelectedItem", &VaultMenuScript::DestroySelectedItem);
}

void VaultMenuScript::Init() {
  MenuScript::Init();
  const auto manager = UIManager::Instance();
  if (manager->hud) {
    manager->hud->ItemQuantityModified.subscribe(this, [this](const InventoryEntityList& changed) {
      const auto isShown = [](const InventoryEntityPtr& item) { return item->getInventoryVisible(); };
      if (std::ranges::any_of(changed, isShown)) populate();
    });
  }
  populate();
  vaultScrollView_->resetPosition();
}

// --- the tiles

void VaultMenuScript::populate() {
  const std::string selected = selectedEntry_ ? selectedEntry_->object().name() : "";
  stackableItemGrid_->clear();
  nonStackableItemGrid_->clear();
  InventoryEntityList items =
      GameServerState::Instance().activePlayer->inventory.filterVisible(true).getItemList();
  std::ranges::stable_sort(items, {}, vaultOrder);
  for (const InventoryEntityPtr& item : items) addTiles(*item);
  stackableLabel_->setActive(!stackableItemGrid_->object().children().empty());
  stackableItemGrid_->reposition();
  nonStackableItemGrid_->reposition();
  table_->reposition();
  UpdateItemCount();
  SceneObject* tile = stackableItemGrid_->object().child(selected);
  if (!tile) tile = nonStackableItemGrid_->object().child(selected);
  select(tile ? tile->get<VaultEntryScript>() : nullptr);
}

void VaultMenuScript::addTiles(const InventoryEntity& item) {
  Layout& grid = item.isStackable() ? *stackableItemGrid_ : *nonStackableItemGrid_;
  // A server may send any count: what so many tiles can't hold is in the last of them.
  constexpr int mostTiles = 300;
  const std::string name = "vault_entry_" + toLower(nameOf(*item.entity.Object()));
  int stack = 0;
  for (std::int64_t rest = item.count, shown = 0; rest > 0; rest -= shown) {
    const bool isSplit = item.isStackable() && stack + 1 < mostTiles;
    shown = isSplit ? std::min<std::int64_t>(rest, item.getStackCapacity()) : rest;
    auto& tile = entryTemplate_->copy(scene(), &grid.object()).require<VaultEntryScript>();
    tile.object().setName(item.isStackable() ? name + "_" + std::to_string(stack++) : name);
    tile.Init(item, shown);
    tile.SetScrollView(vaultScrollView_.get());
    tile.ElementSelected.subscribe(this, [this](VaultEntryScript& tapped) { select(&tapped); });
  }
}

void VaultMenuScript::select(VaultEntryScript* tile) {
  if (selectedEntry_) selectedEntry_->SetSelected(false);
  selectedEntry_ = tile;
  info_->object().setActive(tile);
  hint_->setActive(!tile);
  HudPort::current().SetButtonEnabled(trashButton, tile);
  if (!tile) return;
  tile->SetSelected(true);
  info_->Init(*tile->entityStatic);
}

void VaultMenuScript::UpdateItemCount() {
  showCapacity(vaultCapacity(), *capacityLabel_, *capacityProgressBar_, colors_);
}

// --- parting with something

void VaultMenuScript::DestroySelectedItem() {
  if (!selectedEntry_ || isClosing()) return;
  const auto manager = UIManager::Instance();
  auto* popup = manager->PushMenu<TrashItemPopup>("menu_popup_trash_item", manager->frontPopupRoot.get());
  if (!popup) return;
  popup->Init(*selectedEntry_->entityStatic);
  popup->TrashItem.subscribe(this, &VaultMenuScript::sell);
}

void VaultMenuScript::sell(const EntityStatic& item, int count) {
  const std::int32_t id = item.databaseId;
  const ActionOptions options{.source = selectedEntry_ ? &selectedEntry_->object() : nullptr,
                              .showsError = false};
  select(nullptr);
  if (act<GameInventorySell>(options, id, count, GameInventorySell::maxSellPrice(id, count))) {
    HudPort::current().ItemRemoved({std::make_shared<InventoryEntity>(id, -count)});
  }
}

}  // namespace quav
