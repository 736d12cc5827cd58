#include "menus/store/blade_menu_script.h"

#include <algorithm>

#include "base/containers.h"
#include "client/game_server_state.h"
#include "client/local/player_options.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/toggle.h"
#include "foundation/singletons/resource_cleanup.h"
#include "island/camera_scroller.h"
#include "island/entities/ui_game_entity.h"
#include "island/game_state_manager.h"
#include "island/grid/draggable_to_grid.h"
#include "island/grid/grid.h"
#include "menus/hud/hud_script.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/blade_info_screen_script.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/catalogue/islands/island_data_container.h"
#include "model/player/entities/monster.h"
#include "model/player/player_state.h"
#include "model/rules/entities.h"
#include "model/rules/roles.h"
#include "ui/choosing/long_list.h"
#include "ui/core/hud_port.h"
#include "ui/core/ui_manager.h"
#include "ui/entries/category_tab.h"

namespace quav {
namespace {

void openStore(std::int32_t currency, const char* source) {
  GameServerState::Instance().SendMetricEvent("menu_button", {{"source", source}});
  const EntityStatic* entry = findDefinition<EntityStatic>(currency);
  const auto& hud = UIManager::Instance()->hud;
  if (entry && hud) hud->ShowIAPStatic(*entry);
}

}  // namespace

void BladeMenuScript::describe(TypeBuilder<BladeMenuScript>& type) {
  type.base<MenuScript>();
  type.needs<&BladeMenuScript::monsterTab, &BladeMenuScript::structureTab, &BladeMenuScript::decorationTab,
             &BladeMenuScript::bladeInfoScreen, &BladeMenuScript::table_, &BladeMenuScript::reparentTarget_,
             &BladeMenuScript::freeCurrencyTween_>();
  type.operation("FocusEntity", &BladeMenuScript::FocusEntity);
  type.operation("ShowCoinIAP", &BladeMenuScript::ShowCoinIAP);
  type.operation("ShowDiamondIAP", &BladeMenuScript::ShowDiamondIAP);
  type.operation("HideInfo", &BladeMenuScript::HideInfo);
}

void BladeMenuScript::OnCreated() {
  MenuScript::OnCreated();
  HudPort::current().Disable();
  freeCurrencyTween_->object().setActive(GameServerState::Instance().activePlayer->info.tutorialComplete);
  bladeInfoScreen->object().setActive(false);
  tabs_ = {monsterTab, structureTab, decorationTab};
  for (const Ref<CategoryTab>& tab : tabs_) {
    tab->CategorySelected.subscribe(this, &BladeMenuScript::select);
  }

  // A tap beside it closes it, but the view may be moved.
  if (CameraScroller* camera = CameraScroller::main(scene()))
    camera->CameraTapped.subscribe(this, &BladeMenuScript::CloseMenu);
  GameStateManager& world = GameStateManager::Instance();
  if (world.grid) world.grid->GridObjectSelected.subscribe(this, &BladeMenuScript::CloseMenu);
  world.PlayerStateSynced.subscribe(this, &BladeMenuScript::refresh);
  GameServerState::Instance().TokenDataUpdated.subscribe(this, &BladeMenuScript::refresh);  // a sale begins
  if (const auto& hud = UIManager::Instance()->hud) {
    hud->ViewModeStatusChanged.subscribe(this, [this](bool) { CloseMenu(); });
  }
}

void BladeMenuScript::Pop() {
  HudPort::current().Enable();
  MenuScript::Pop();
}

void BladeMenuScript::OnDestroyed() { ResourceCleanup::afterPictures(); }

// --- categories

void BladeMenuScript::InitToType(EntityType category) {
  MenuScript::Init();
  open(category);
}

void BladeMenuScript::Init() { InitToType(playerOptions().lastViewedEntityType); }

void BladeMenuScript::open(EntityType category) {
  const auto& island = GameStateManager::Instance().GetCurrentIsland();
  if (!island) return;
  const auto& types = island->IslandInfo->placableTypes;
  EntityType first = category;
  if (!contains(types, first)) first = types.empty() ? EntityType::INVALID : types.front();
  for (const Ref<CategoryTab>& tab : tabs_) {
    tab->ToggleComponent().setValueSilently(tab->entityType == first);
    tab->SetEnabled(hasShopItems(tab->entityType));
  }
  if (first != EntityType::INVALID) select(first);
}

void BladeMenuScript::select(EntityType category) {
  playerOptions().lastViewedEntityType = activeCategory_ = category;
  HideInfo();
  populate();
  table_->flyIn({0, -720, 0}, 0.1);
}

void BladeMenuScript::populate() {
  findItems();
  table_->show(static_cast<int>(items_.size()), [this](SceneObject& row, int index) { fill(row, index); });
  CategoryChanged();
}

// What is held keeps its row until it is let go. The player goes on where they were, unless the list has
// become another one.
void BladeMenuScript::refresh() {
  isStale_ = isHolding_;
  if (isHolding_) return;
  const std::size_t before = items_.size();
  findItems();
  items_.size() == before ? table_->refill() : populate();
  if (bladeInfoScreen->object().activeSelf()) bladeInfoScreen->Refresh();
}

void BladeMenuScript::findItems() {
  items_ = shopItems(activeCategory_);
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  const GameServerState& game = GameServerState::Instance();
  owned_.clear();
  for (const MonsterPtr& monster : getPlayerMonsters(*game.uiPlayer, island))
    ++owned_[monster->OriginalMonsterDatabaseId()];
  for (const MonsterPtr& monster : game.activePlayer->getStorageMonsters(island))
    ++owned_[monster->OriginalMonsterDatabaseId()];
}

// --- rows

void BladeMenuScript::fill(SceneObject& row, int index) {
  auto& entry = row.require<BladeEntryGameEntity>();
  if (!entry.Selected.hasListeners()) listen(entry);
  const ShopItem& item = items_[static_cast<std::size_t>(index)];
  const auto owned = owned_.find(item.entry->databaseId);
  entry.Init(item, owned == owned_.end() ? 0 : owned->second);
}

void BladeMenuScript::listen(BladeEntryGameEntity& entry) {
  entry.Selected.subscribe(this, &BladeMenuScript::ShowInfo);
  entry.OfferEnded.subscribe(this, &BladeMenuScript::refresh);
  DraggableToGrid& picture = *entry.objectSprite;
  picture.reparentTarget = reparentTarget_;
  auto* list = table_->object().getInParents<ScrollView>();
  picture.SetScrollView(list);
  const auto hold = [this, list](bool held) {
    isHolding_ = held;
    list->setEnabled(!held);
    for (const Ref<CategoryTab>& tab : tabs_) tab->SetTouchEnabled(!held);
    if (isStale_) refresh();
  };
  picture.ElementGrabbed.subscribe(this, [this, hold](auto&) {
    hold(true);
    HideInfo();
  });
  picture.ElementDropped.subscribe(this, [hold](auto&) { hold(false); });
  picture.DraggedToGrid.subscribe(this, [this](auto&, auto&) { CloseMenu(); });
}

std::vector<BladeEntryGameEntity*> BladeMenuScript::entries() const {
  std::vector<BladeEntryGameEntity*> entries;
  for (const SceneObject* row : table_->rows()) entries.push_back(row->get<BladeEntryGameEntity>());
  return entries;
}

int BladeMenuScript::indexOf(std::int32_t entityId) const {
  const auto found =
      std::ranges::find(items_, entityId, [](const ShopItem& item) { return item.entry->databaseId; });
  return found == items_.end() ? -1 : static_cast<int>(found - items_.begin());
}

BladeEntryGameEntity* BladeMenuScript::FindEntry(std::int32_t entityId) {
  const int index = indexOf(entityId);
  if (index < 0) return nullptr;
  if (!table_->row(index)) table_->scrollTo(index);
  const SceneObject* row = table_->row(index);
  return row ? row->get<BladeEntryGameEntity>() : nullptr;
}

// --- one of them in particular

void BladeMenuScript::FocusEntity(std::int32_t entityId) {
  const EntityStatic* entry = findDefinition<EntityStatic>(entityId);
  InitToType(entry ? entry->getType() : EntityType::MONSTER);
  table_->flyIn(Vec3(0), 0);  // nobody waits for the others
  startRoutine(focus(entityId));
}

Routine<> BladeMenuScript::focus(std::int32_t entityId) {
  co_await until([] { return !GameStateManager::Instance().isTransitingIslands(); });
  const int index = indexOf(entityId);
  if (index < 0) co_return;
  const EntityStatic& entry =
      *items_[static_cast<std::size_t>(index)].entry;  // the list may change meanwhile
  table_->scrollTo(index);
  co_await seconds(0.1);
  if (SceneObject* row = table_->row(index)) {
    engine().tweens().shake(scaleOf(*row), {.strength = Vec3(0.25f)}, {.duration = 0.75});
  }
  co_await seconds(0.1);
  ShowInfo(entry);
}

// The links to the store make room for the details.
void BladeMenuScript::ShowInfo(const EntityStatic& entry) {
  freeCurrencyTween_->playForward();
  bladeInfoScreen->Init(entry);
}

void BladeMenuScript::HideInfo() {
  if (!bladeInfoScreen->object().activeSelf()) return;
  bladeInfoScreen->Hide();
  freeCurrencyTween_->playBackward();
}

void BladeMenuScript::ShowCoinIAP() { openStore(CoinsID(), "shop_show_coins"); }
void BladeMenuScript::ShowDiamondIAP() { openStore(DiamondsID(), "shop_show_diamonds"); }

}  // namespace quav
