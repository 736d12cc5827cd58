#include "island/entities/plain_view.h"

#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "foundation/content/obj_load_request.h"
#include "island/grid/grid.h"
#include "media/anim2d/anim_2d_constants.h"
#include "media/picking/pick_id_generator.h"
#include "model/catalogue/context_static.h"
#include "model/catalogue/entities/monster_static.h"

namespace quav {

void PlainView::describe(TypeBuilder<PlainView>& type) {
  type.base<UIGameEntity>();
  type.fields<&PlainView::picture_, &PlainView::structureContext_, &PlainView::decorationContext_>();
}

void PlainView::Init(const EntityStatic& entry) {
  UIGameEntity::Init(entry);
  if (entry.getType() == EntityType::DECORATION) {
    selectedContext = decorationContext_;
  } else if (entry.getType() != EntityType::MONSTER) {
    selectedContext = structureContext_;
  }
  const auto* monster = dynamic_cast<const MonsterStatic*>(&entry);
  if (monster && monster->Egg && picture_) picture_->sprite = monster->Egg;
  startRoutine(loadLook());
}

// An icon is cut out of a drawing, whose animation of rest lies beside it.
Routine<> PlainView::loadLook() {
  const auto loading = grid->StartAsyncLoad();
  constexpr std::string_view cutOut = "/icon";
  std::string path = staticData->IconRef.guid;
  if (path.ends_with(cutOut)) {
    path.replace(path.size() - cutOut.size(), cutOut.size(), "/idle");
    if (const auto idle = co_await WaitForObjLoadRequest(ObjectRef<AnimData2D>(path))) {
      object().getOrAdd<AnimRenderer2D>().SetAnimData(idle);
      co_return takePlace();
    }
  }
  if (!picture_) co_return;
  picture_->object().transform().setWorldRotation(facingCamera(scene()));
  pickId_ = PickIDGenerator::GenerateIDForObject(&object());
  picture_->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
}

// What was decided before there was anything to see.
void PlainView::takePlace() {
  if (picture_) picture_->setEnabled(false);
  SetAnimSortingLayer(isMoving() ? SortingLayer::movingObjects : SortingLayer::standard);
  UpdateAnimFlip();
  UpdateAnimSortOrder();
  RefreshMidiState();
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
