#include "menus/market/sell_item_process_manager.h"

#include <algorithm>

#include "client/game_server_state.h"
#include "commands/market/stall.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/toggle.h"
#include "menus/hud/vault_status_script.h"
#include "menus/inventory/vault_entry_script.h"
#include "menus/market/market_tile.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "ui/actions/player_action.h"
#include "ui/choosing/item_quantity_slider.h"
#include "ui/core/hud_port.h"
#include "ui/dragging/draggable_ui_element.h"

namespace quav {

void SellItemProcessManager::describe(TypeBuilder<SellItemProcessManager>& type) {
  using Flow = SellItemProcessManager;
  type.base<Component>();
  type.fields<&Flow::colors_>();
  type.needs<&Flow::itemGrid_, &Flow::reparentTarget_, &Flow::nothing_, &Flow::itemDisplay_,
             &Flow::starBurst_, &Flow::instructions_, &Flow::sliders_, &Flow::itemQuantity_,
             &Flow::costQuantity_, &Flow::advertiseInMarket_, &Flow::capacityLabel_, &Flow::capacityBar_,
             &Flow::vaultEntryTemplate_>();
  type.operation("FinishProcess", &Flow::FinishProcess);
}

void SellItemProcessManager::Init(std::int32_t slot) {
  listing_.marketSlot = slot;
  itemQuantity_->QuantityChanged.subscribe(this, &SellItemProcessManager::setQuantity);
  costQuantity_->QuantityChanged.subscribe(this, &SellItemProcessManager::setPrice);
  advertiseInMarket_->setValue(true);
  sliders_->setActive(false);
  starBurst_->object().setActive(false);
  itemDisplay_->Show({});
  showCapacity(vaultCapacity(), *capacityLabel_, *capacityBar_, colors_);
  fillList();
}

// --- what there is

void SellItemProcessManager::fillList() {
  const Inventory items = GameServerState::Instance()
                              .activePlayer->inventory.filterType(EntityType::GENERIC)
                              .filterVisible(true)
                              .filterMarketVisible(true);
  auto& view = *itemGrid_->object().getInParents<ScrollView>();
  for (const InventoryEntityPtr& item : items.getItemList()) {
    if (item->count <= 0) continue;
    auto& tile = vaultEntryTemplate_->copy(scene(), &itemGrid_->object()).require<VaultEntryScript>();
    tile.Init(*item);
    tile.object().setName("sale_entry_" + std::to_string(item->getDatabaseID()));
    tile.SetScrollView(&view);
    tile.SetDraggable(true);
    tile.draggable->reparentTarget = reparentTarget_;
    tile.ElementGrabbed.subscribe(this, [this](auto&) { EnableDropZoneHighlight(true); });
    tile.ElementDropped.subscribe(this, &SellItemProcessManager::dropped);
    tile.ElementSelected.subscribe(this, &SellItemProcessManager::tapped);
  }
  SceneObject& tiles = itemGrid_->object();
  const bool hasSome = !tiles.children().empty();
  nothing_->setActive(!hasSome);
  instructions_->setActive(hasSome);
  view.panel().updateAnchors();  // it has just been made
  while (tiles.children().empty() || std::ssize(tiles.children()) < tilesInView())
    vaultEntryTemplate_->copy(scene(), &tiles).require<VaultEntryScript>().SetEmpty();
  itemGrid_->reposition();
  view.resetPosition();
}

// However little there is, the list is full.
std::ptrdiff_t SellItemProcessManager::tilesInView() const {
  const SceneObject& tiles = itemGrid_->object();
  const auto height = static_cast<float>(tiles.children().front()->require<Widget>().height());
  const float room = tiles.getInParents<ScrollView>()->panel().rect().height;
  return itemGrid_->columns * static_cast<std::ptrdiff_t>(room / (height + 2 * itemGrid_->padding.y));
}

// --- choosing

void SellItemProcessManager::EnableDropZoneHighlight(bool enabled) {
  SceneObject& rays = starBurst_->object();
  if (!enabled && !rays.activeSelf()) return;
  starBurst_->onFinishedOnce.unsubscribeAll(this);
  if (!enabled) starBurst_->onFinishedOnce.subscribe(this, [&rays] { rays.setActive(false); });
  rays.setActive(true);
  starBurst_->play(enabled);
}

void SellItemProcessManager::dropped(VaultEntryScript& tile) {
  DraggableUIElement& picture = *tile.draggable;
  if (!picture.isLifted()) return;  // the list scrolled
  if (picture.IsOver(itemDisplay_->object())) return choose(tile);
  EnableDropZoneHighlight(false);
  picture.ReturnToOrigin(false);
}

// Who taps wants the same as who drags.
void SellItemProcessManager::tapped(VaultEntryScript& tile) {
  if (tile.draggable->isLifted()) return;
  tile.draggable->Take();
  choose(tile);
}

// It lies there until another one takes its place.
void SellItemProcessManager::choose(VaultEntryScript& tile) {
  EnableDropZoneHighlight(false);
  if (chosen_) {
    chosen_->draggable->Locked = false;
    chosen_->draggable->ReturnToOrigin(false);
  }
  chosen_ = tile;
  listing_.itemId = tile.entityStatic->getDatabaseID();
  instructions_->setActive(false);
  sliders_->setActive(true);
  const std::int64_t most =
      std::min<std::int64_t>(tile.entityStatic->getCount(), GameMarketSell::maxQuantity());
  itemQuantity_->Init(1, static_cast<int>(most));
  itemQuantity_->ToStart();
  itemQuantity_->SetEnabled(most > 1);
  costQuantity_->ToStart();

  const SpriteWidget& place = *itemDisplay_->itemSprite;
  DraggableUIElement& picture = *tile.draggable;
  picture.Locked = true;
  picture.SettleIn(place.object());
  picture.Scale(static_cast<float>(place.width()) /
                static_cast<float>(picture.object().require<Widget>().width()));
}

// --- what it shall be

void SellItemProcessManager::setQuantity(int quantity) {
  listing_.count = quantity;
  costQuantity_->Init(GameMarketSell::minPrice(listing_.itemId, quantity),
                      GameMarketSell::maxPrice(listing_.itemId, quantity));
}

void SellItemProcessManager::setPrice(int price) {
  listing_.price = price;
  itemDisplay_->Show(listing_);
}

void SellItemProcessManager::FinishProcess() {
  if (!chosen_) return;
  const std::int32_t advertise = advertiseInMarket_->value() ? 0 : -1;
  if (act<GameMarketSell>({}, listing_.marketSlot, listing_.itemId, listing_.count, listing_.price,
                          advertise)) {
    HudPort::current().ItemRemoved({std::make_shared<InventoryEntity>(listing_.itemId, listing_.count)});
  }
  chosen_ = nullptr;
  Complete();
}

}  // namespace quav
