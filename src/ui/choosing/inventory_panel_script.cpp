#include "ui/choosing/inventory_panel_script.h"

#include "base/text.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "model/catalogue/recipes/recipe_static.h"
#include "model/player/player_state.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {

void InventoryPanelScript::describe(TypeBuilder<InventoryPanelScript>& type) {
  type.base<Component>();
  type.fields<&InventoryPanelScript::loadingSpinner_, &InventoryPanelScript::reparentTarget_,
              &InventoryPanelScript::hideWhileLoading_>();
  type.needs<&InventoryPanelScript::InventoryGrid, &InventoryPanelScript::scrollView_,
             &InventoryPanelScript::entry_>();
}

void InventoryPanelScript::Init(FilterArgs filter, std::optional<InventoryEntityList> items,
                                Component* executor) {
  filter_ = filter;
  items_ = std::move(items);
  executor_ = executor ? executor : this;
  filling_.stop();
  filling_ = executor_->startRoutine(PopulateInventoryCo());
}

// --- filling it

bool InventoryPanelScript::passes(const InventoryEntity& item) const {
  const EntityStatic* entry = item.entity;
  if (!entry) return false;
  if (filter_.filterOrder && !entry->includeInOrders) return false;
  if (filter_.filterVisible && !item.getInventoryVisible()) return false;
  if (filter_.filterCount && item.count <= 0) return false;
  const RecipeStatic* recipe = filter_.filterRecipe ? entry->getRecipe() : nullptr;
  return !filter_.filterRecipe || (recipe && !recipe->requirements.empty());
}

InventoryEntityList InventoryPanelScript::shownItems() const {
  InventoryEntityList items =
      items_ ? *items_ : GameServerState::Instance().activePlayer->inventory.getItemList();
  std::erase_if(items, [this](const InventoryEntityPtr& item) { return !passes(*item); });
  return items;
}

void InventoryPanelScript::CleanUp() {
  for (const auto& [id, entry] : InventoryEntryLookup) {
    if (entry) entry->object().destroy();
  }
  InventoryEntryLookup.clear();
}

void InventoryPanelScript::SetLoadingInProgress(bool loading) {
  if (loadingSpinner_) loadingSpinner_->setActive(loading);
  for (const Ref<SceneObject>& hidden : hideWhileLoading_) hidden->setActive(!loading);
}

Routine<> InventoryPanelScript::PopulateInventoryCo() {
  CleanUp();
  SetLoadingInProgress(true);
  WorkBudget budget;
  for (const InventoryEntityPtr& item : shownItems()) {
    CreateInventoryEntry(*item, *InventoryGrid);
    co_await budget;
  }
  SetLoadingInProgress(false);
  InventoryGrid->repositionAtOnce();
  scrollView_->resetPosition();
  co_await nextFrame();
  InventoryGrid->smooth = true;
}

UIEntityEntry& InventoryPanelScript::CreateInventoryEntry(const InventoryEntity& item, Layout& parent) {
  const EntityStatic& entity = *item.entity.Object();
  auto& entry = entry_->copy(scene(), &parent.object()).require<UIEntityEntry>();
  entry.object().setName("inventory_entry_" + toLower(nameOf(entity)));
  entry.Init(&entity, {.showCount = true, .showSprite = true});
  entry.SetSprite(entity.IconRef);
  entry.SetQuantity(item.count);
  entry.SetScrollView(scrollView_.get());
  entry.SetReparentTarget(reparentTarget_.get());
  entry.ItemClicked.subscribe(this, [this](const EntityStatic* clicked, auto) { OnSelection(clicked); });
  entry.ItemDropped.subscribe(
      this, [this](const EntityStatic* dropped, std::int64_t count, DraggableUIElement& picture) {
        OnItemDropped(dropped, count, picture);
      });
  entry.ItemGrabbed.subscribe(
      this, [this](const EntityStatic* grabbed, std::int64_t count, DraggableUIElement& picture) {
        OnItemGrabbed(grabbed, count, picture);
      });
  InventoryEntryLookup[entity.getDatabaseID()] = entry;
  return entry;
}

// --- later

void InventoryPanelScript::SetReparentTarget(SceneObject* target) {
  reparentTarget_ = target;
  for (const auto& [id, entry] : InventoryEntryLookup) {
    if (entry) entry->SetReparentTarget(target);
  }
}

void InventoryPanelScript::RefreshEntry(std::int32_t databaseId) {
  const auto found = InventoryEntryLookup.find(databaseId);
  if (found == InventoryEntryLookup.end() || !found->second) return;
  if (isFilling()) {
    filling_.stop();
    filling_ = executor_->startRoutine(PopulateInventoryCo());
    return;
  }
  UIEntityEntry& entry = *found->second;
  entry.SetQuantity(GameServerState::Instance().activePlayer->inventory.count(databaseId));
  if (entry.quantity > 0) return;
  auto* grid = entry.object().parent()->get<Layout>();
  entry.object().destroy();
  InventoryEntryLookup.erase(found);
  if (grid) grid->reposition();
}

}  // namespace quav
