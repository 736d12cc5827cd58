#include "ui/entries/category_tab.h"

#include <algorithm>
#include <string>

#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "commands/entities/buying_entities.h"
#include "engine/graphics/shaders/material.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "engine/ui/toggle.h"
#include "engine/ui/widget_collider.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/game/validation_code.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "ui/core/menu_surroundings.h"

namespace quav {
namespace {

constexpr Color selectedColour{1, 1, 1}, deselectedColour{0.6f, 0.6f, 0.6f},
    pressedColour{0.45f, 0.45f, 0.45f};

// An offer may unlock what others cannot buy yet. What was a present only has to be put up.
bool isToBeHad(const EntityStatic& entry, std::int32_t islandId) {
  const GameServerState& game = GameServerState::Instance();
  const auto purchase = game.command<GameEntityBuy>(entry.getDatabaseID(), islandId, 0, 0, 0, false);
  game.applyBestOffer(*purchase);
  const bool isOffered = !entry.getIsLocked(&purchase->offer()) || isInStock(*game.activePlayer, entry);
  return isOffered && IsEntityValidOnIsland(&entry, islandId) == ValidationCode::SUCCESS;
}

}  // namespace

void CategoryTab::describe(TypeBuilder<CategoryTab>& type) {
  type.base<Component>();
  type.needs<&CategoryTab::backing_, &CategoryTab::icon_>();
  type.fields<&CategoryTab::entityType, &CategoryTab::frame_, &CategoryTab::disabledLook_,
              &CategoryTab::newItemNotification_, &CategoryTab::newItemLabel_>();
}

Toggle& CategoryTab::ToggleComponent() const { return object().require<Toggle>(); }

void CategoryTab::OnCreated() {
  ToggleComponent().changed.subscribe(this, &CategoryTab::ValueChanged);
  playerOptions().NewEntitesChanged.subscribe(this, &CategoryTab::UpdateNewItemNotification);
  SetEnabled(true);
}

void CategoryTab::ValueChanged(bool on) {
  if (!enabled()) return;
  backing_->setColor(on ? selectedColour : deselectedColour);
  if (on) CategorySelected(entityType);
}

void CategoryTab::showPressed(bool pressed) {
  if (!ToggleComponent().value()) backing_->setColor(pressed ? pressedColour : deselectedColour);
}

void CategoryTab::SetEnabled(bool enabled) {
  tabEnabled_ = enabled;
  backing_->setColor(enabled && ToggleComponent().value() ? selectedColour : deselectedColour);
  for (const Ref<SpriteWidget>& widget : {frame_, backing_, icon_}) {
    if (widget) widget->setMaterial(enabled ? nullptr : disabledLook_);
  }
  SetTouchEnabled(enabled);
  ToggleComponent().setEnabled(enabled);
  UpdateNewItemNotification();
}

void CategoryTab::SetTouchEnabled(bool enabled) {
  object().require<WidgetCollider>().setEnabled(enabled && tabEnabled_);
}

void CategoryTab::UpdateNewItemNotification() {
  if (!newItemNotification_) return;
  const std::int32_t islandId = MenuSurroundings::current().currentIsland();
  const auto isNewHere = [&](const EntityStatic* entry) {
    return entry->getType() == entityType && isToBeHad(*entry, islandId);
  };
  const auto count = tabEnabled_ ? std::ranges::count_if(playerOptions().newEntities, isNewHere) : 0;
  newItemNotification_->setActive(count > 0);
  if (newItemLabel_) newItemLabel_->setText(std::to_string(count));
}

}  // namespace quav
