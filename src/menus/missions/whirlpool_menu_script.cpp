#include "menus/missions/whirlpool_menu_script.h"

#include "client/game_server_state.h"
#include "commands/crafting/queueing.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "island/entities/ui_game_entity.h"
#include "island/grid/grid.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/player_state.h"
#include "model/rules/recipes.h"
#include "ui/actions/player_action.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fading_part.h"
#include "ui/widgets/followers.h"

namespace quav {

void WhirlpoolMenuScript::describe(TypeBuilder<WhirlpoolMenuScript>& type) {
  type.base<DropMenuScript>();
  type.needs<&WhirlpoolMenuScript::brewButton_, &WhirlpoolMenuScript::brew_,
             &WhirlpoolMenuScript::noRecipe_>();
  type.operation("Brew", &WhirlpoolMenuScript::Brew);
}

void WhirlpoolMenuScript::Init() {
  brewButton_->Init(*target, Vec2(0));
  DropMenuScript::Init();
  startRoutine(letRise());
}

// The things come one after another, once each has its place.
Routine<> WhirlpoolMenuScript::letRise() {
  co_await nextFrame();
  TweenHandle last;
  double delay = 0;
  for (SceneObject* entry : grid_->object().children()) {
    const Vec3 home = entry->transform().position();
    entry->transform().setPosition(home - Vec3(0, 720, 0));
    last = engine().tweens().to(positionOf(*entry), home,
                                {.duration = 0.3, .curve = Ease::quadOut, .delay = delay});
    delay += 0.1;
  }
  co_await last;
  // Whoever scrolled in the meantime may have come too far.
  grid_->object().getInParents<ScrollView>()->restrictWithinBounds(false);
}

void WhirlpoolMenuScript::Populate() {
  const Inventory items =
      GameServerState::Instance().activePlayer->inventory.filterType(EntityType::GENERIC).filterVisible(true);
  for (const InventoryEntityPtr& item : items.getItemList()) {
    if (item->count > 0) addItem(*grid_, *item, nameOf(*item->entity), item->getDatabaseID());
  }
}

// Whatever has no recipe would be away for hours, and come back as it was.
void WhirlpoolMenuScript::choiceChanged() {
  brewButton_->object().require<FadingPart>().Show(isFull());
  if (!isFull()) return;
  const auto items = chosen();
  const auto* first = findDefinition<EntityStatic>(items[0]);
  const auto* second = findDefinition<EntityStatic>(items[1]);
  const bool mixes = findWhirlPool(*target->require<UIGameEntity>().InstanceItem(), *first, *second);
  brew_->setActive(mixes);
  noRecipe_->setActive(!mixes);
}

void WhirlpoolMenuScript::Brew() {
  const auto items = chosen();
  if (isClosing() || items.size() != 2 || !target) return;
  const auto& view = target->require<UIGameEntity>();
  if (act<GameCraftQueueAddPair>({}, structureId(), items[0], items[1])) view.grid->DeselectEntity();
}

}  // namespace quav
