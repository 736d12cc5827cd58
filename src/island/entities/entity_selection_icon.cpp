#include "island/entities/entity_selection_icon.h"

#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "island/entities/ui_game_entity.h"

namespace quav {

void EntitySelectionIcon::describe(TypeBuilder<EntitySelectionIcon>& type) {
  type.base<Component>();
  type.needs<&EntitySelectionIcon::checkmark_, &EntitySelectionIcon::backing_>();
}

void EntitySelectionIcon::Init(const UIGameEntity& view) {
  object().transform().setPosition(view.NotificationOffset() + Vec3(0, 0.7f, 0));
  object().transform().setScale(object().transform().scale() * view.NotificationLocalScale());
  const AnimRenderer2D* picture = view.GetAnimRenderer();
  pickId_ = PickIDGenerator::GenerateIDForObject(&view.object());
  backing_->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
  backing_->sortingOrder = (picture ? picture->SortingLayerOrder() : 0) + 1;
  checkmark_->sortingOrder = backing_->sortingOrder + 1;
  backing_->flipX = checkmark_->flipX = view.Flipped();
  checkmark_->color.a = 0;
}

void EntitySelectionIcon::SetSelected(bool selected) {
  Tweens& tweens = engine().tweens();
  fade_.kill();
  fade_ = tweens.to(alphaOf(*checkmark_), selected ? 1 : 0, {.duration = 0.35});
  if (punch_.running()) return punch_.restart();
  SceneObject& mark = checkmark_->object();
  punch_ = tweens.punch(scaleOf(mark),
                        {.strength = 1.2f * mark.transform().scale(), .vibrato = 3, .elasticity = 0.6},
                        {.duration = 0.5});
}

}  // namespace quav
