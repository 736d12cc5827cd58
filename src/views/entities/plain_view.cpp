/*
 * Shows a game entity by its default animation if it is a monster and by its icon if not. Init()
 * starts one of two routines that wait for the asset and put it in place when it arrives, while
 * the overrides for sorting and flipping pass the view's state on to the sprite as well. The
 * sprite is optional, so those overrides and loadIcon() check for it first.
 */
#include "views/entities/plain_view.h"

#include "client/game_server_state.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "model/catalogue/monster_data_island.h"
#include "model/catalogue/monster_island_data_static.h"
#include "model/catalogue/monster_static.h"
#include "views/anim2d/anim_2d_constants.h"
#include "views/picking/pick_id_generator.h"
#include "world/game_state_manager.h"
#include "world/grid.h"

namespace quav {

void PlainView::describe(TypeBuilder<PlainView>& type) {
  type.base<UIGameEntity>();
  type.fields<&PlainView::picture_>();
}

void PlainView::Init(const EntityStatic& entry) {
  UIGameEntity::Init(entry);
  startRoutine(entry.getType() == EntityType::MONSTER ? loadMonster() : loadIcon());
}

Routine<> PlainView::loadMonster() {
  const auto loading = grid->StartAsyncLoad();
  const auto* monster = dynamic_cast<const MonsterStatic*>(staticData);
  const auto* here = monster->getMonsterIslandData(GameStateManager::Instance().GetCurrentIslandId());
  // A monster without data for the current island leaves data null: it gets no animation, but its
  // sort order is still updated.
  const auto data = here ? co_await WaitForObjLoadRequest(here->IslandMonsterData) : nullptr;
  if (data) object().getOrAdd<AnimRenderer2D>().SetAnimData(data->DefaultAnimation);
  UpdateAnimSortOrder();
}

Routine<> PlainView::loadIcon() {
  const auto loading = grid->StartAsyncLoad();
  if (!picture_) co_return;
  Transform& place = picture_->object().transform();
  place.setWorldRotation(facingCamera(scene()));
  // A width of 1 gives a scale of 1, a width of 3 gives 0.4 + 1.8 = 2.2.
  place.setScale(Vec3(0.4f + 0.6f * static_cast<float>(width())));
  // Done before the wait, so the picture has its pick colour while the icon loads, and also when
  // there is no icon.
  pickId_ = PickIDGenerator::GenerateIDForObject(&object());
  picture_->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
  if (staticData->IconRef.isNull()) co_return;
  if (auto icon = co_await WaitForObjLoadRequest(staticData->IconRef)) picture_->sprite = std::move(icon);
}

void PlainView::SetAnimSortingLayer(SortingLayer layer) {
  UIGameEntity::SetAnimSortingLayer(layer);
  if (picture_) picture_->sortingLayer = layer;
}

void PlainView::UpdateAnimSortOrder() {
  UIGameEntity::UpdateAnimSortOrder();
  if (picture_ && GridObj()) picture_->sortingOrder = GetAnimSortOrder();
}

void PlainView::UpdateAnimFlip() {
  UIGameEntity::UpdateAnimFlip();
  if (picture_) picture_->flipX = Flipped();
}

}  // namespace quav
