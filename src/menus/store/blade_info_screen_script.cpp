#include "menus/store/blade_info_screen_script.h"

#include "base/log.h"
#include "base/numbers.h"
#include "client/game_server_state.h"
#include "commands/entities/buying.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "menus/store/blade_entry_game_entity.h"
#include "menus/store/shop_price.h"
#include "model/catalogue/island_static.h"
#include "model/catalogue/monster_static.h"
#include "model/player/player_state.h"
#include "model/rules/placement.h"
#include "model/rules/prices.h"
#include "model/rules/roles.h"
#include "ui/core/menu_script.h"
#include "ui/widgets/catalogue_looks.h"
#include "ui/widgets/fitted_animation.h"
#include "views/entities/ui_game_entity.h"
#include "world/camera_scroller.h"
#include "world/game_state_manager.h"
#include "world/grid.h"

namespace quav {
namespace {

std::int32_t shownIsland() { return GameStateManager::Instance().GetCurrentIslandId(); }

bool isOpen(const GridChunk& chunk) { return IsGridUnlocked(shownIsland(), chunk.chunkId()); }

// The middle of the open land that is nearest to what the player looks at, if that is large enough.
GridSpot spotNear(const Grid& grid) {
  const Camera* camera = Camera::main(grid.scene());
  const auto ground = grid.engine().physics().cast(camera->viewportToRay({0.5f, 0.5f}),
                                                   {.layers = LayerMask::of({"Camera Mesh"})});
  if (!ground) return {};
  constexpr int large = 6;
  const auto distance = [&](const GridChunk& chunk) {
    return glm::distance(chunk.object().transform().worldPosition(), ground->point);
  };
  GridChunk* best = nullptr;
  for (const Ref<GridChunk>& chunk : grid.chunks) {
    if (!chunk || !isOpen(*chunk)) continue;
    const bool isBetter = best && chunk->gridWidth() >= large && chunk->gridHeight() >= large &&
                          distance(*chunk) < distance(*best);
    if (!best || isBetter) best = chunk.get();
  }
  if (!best) return {};
  const auto half = [](int cells) { return truncateTo<int>(roundHalfEven(cells / 2.0)); };
  return {best, {half(best->gridWidth()), half(best->gridHeight())}};
}

// The grid runs it: the shop closes meanwhile.
Routine<> buy(Grid& grid, const EntityStatic& entry) {
  const Vec2 middle = Vec2(grid.engine().input().screen().size) / 2.0f;
  GridSpot spot = grid.ScreenPointToGrid(middle, true);
  const bool isSeen = spot.chunk && isOpen(*spot.chunk);
  if (!isSeen) spot = spotNear(grid);
  if (!spot.chunk) co_return;
  if (const auto* thing = dynamic_cast<const WorldEntityStatic*>(&entry))
    spot.cell = grid.freeCellNear(*thing, *spot.chunk, spot.cell);
  const bool needsPlaceholder = entry.getType() != EntityType::MONSTER;
  UIGameEntity* view = co_await grid.CreateEntityAt(entry, spot.chunk, spot.cell, true, needsPlaceholder);
  if (!view) co_return;
  grid.whenPlaced(grid, [&grid](const ObjectPlacementArgs& placed) { grid.PurchaseNewEntity(placed); });
  CameraScroller* camera = isSeen ? nullptr : CameraScroller::main(grid.scene());
  if (camera) camera->FocusOn(view->object(), Vec2(0), (camera->minZoom + camera->maxZoom) / 2, 1);
}

}  // namespace

void BladeInfoScreenScript::describe(TypeBuilder<BladeInfoScreenScript>& type) {
  type.base<Component>();
  type.needs<&BladeInfoScreenScript::entityName_, &BladeInfoScreenScript::entityDesc_,
             &BladeInfoScreenScript::price_, &BladeInfoScreenScript::buyLabel_,
             &BladeInfoScreenScript::entitySprite_, &BladeInfoScreenScript::entityAnim_,
             &BladeInfoScreenScript::eggSprite_, &BladeInfoScreenScript::buyButton_,
             &BladeInfoScreenScript::descriptionView_>();
  type.operation("Hide", &BladeInfoScreenScript::Hide);
  type.operation("BuyItem", &BladeInfoScreenScript::BuyItem);
}

void BladeInfoScreenScript::OnCreated() {
  auto& appearing = object().require<TweenAlpha>();
  appearing.onFinished.subscribe(this, [this, &appearing] {
    if (!appearing.isForward()) object().setActive(false);
  });
}

// --- what it shows

void BladeInfoScreenScript::Init(const EntityStatic& entry) {
  auto& appearing = object().require<TweenAlpha>();
  const bool isShown = object().activeSelf() && appearing.isForward();
  object().setActive(true);
  appearing.playForward();
  if (isShown && entry_ == &entry) return;
  entry_ = &entry;

  const auto* monster = dynamic_cast<const MonsterStatic*>(&entry);
  const bool isHome =
      shownIsland() == coreIslandId() || (zodiacIsland() && shownIsland() == zodiacIsland()->databaseId);
  eggSprite_->object().setActive(monster && monster->Egg && isHome);
  if (monster) eggSprite_->setSprite(monster->Egg);
  entitySprite_->object().setActive(!monster);
  entityAnim_->object().setActive(monster);
  if (monster) {
    entityAnim_->ShowMonster(*monster);
  } else {
    showPicture(*entitySprite_, entry.IconRef);
  }

  entityName_->setText(nameOf(entry));
  const bool isElsewhere = monster && shownIsland() != coreIslandId();
  entityDesc_->setText(
      VykLocalization::getString(isElsewhere ? monster->getDescription(shownIsland()) : entry.description));
  descriptionView_->resetPosition();
  describePurchase();
}

void BladeInfoScreenScript::describePurchase() {
  price_->Show(*entry_, *BladeEntryGameEntity::GenerateCommand(*entry_, shownIsland()));
  const bool isStored = isInStock(*GameServerState::Instance().activePlayer, *entry_);
  buyLabel_->setText(VykLocalization::getString(isStored ? "LABEL_PLACE" : "LABEL_BUY"));
}

void BladeInfoScreenScript::Hide() { object().require<TweenAlpha>().playBackward(); }

void BladeInfoScreenScript::HideBuyButton() { buyButton_->setActive(false); }

// --- buying

void BladeInfoScreenScript::BuyItem() {
  auto& shop = *object().getInParents<MenuScript>();
  if (shop.isClosing()) return;
  const auto& grid = GameStateManager::Instance().grid;
  if (!grid) return Log::error("ERROR: NO GRID FOUND");
  shop.CloseMenu();
  grid->startRoutine(buy(*grid, *entry_));
}

}  // namespace quav
