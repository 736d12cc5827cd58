#include "ui/widgets/fitted_animation.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/graphics/renderers/mesh_renderer.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"
#include "engine/ui/widget.h"
#include "foundation/content/obj_load_request.h"
#include "media/anim2d/anim_renderer_2d.h"
#include "model/catalogue/entities/monster_data_island.h"
#include "model/catalogue/entities/monster_island_data_static.h"
#include "model/catalogue/entities/monster_static.h"
#include "ui/core/menu_surroundings.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void FittedAnimation::describe(TypeBuilder<FittedAnimation>& type) {
  type.base<Component>();
  type.needs<&FittedAnimation::picture_, &FittedAnimation::spinner_>();
}

SceneObject& FittedAnimation::picture() const { return picture_->object(); }

void FittedAnimation::SetAnimData(const std::shared_ptr<AnimData2D>& animation, const EntityStatic* wearer) {
  loading_.stop();
  show(animation, wearer);
}

void FittedAnimation::show(const std::shared_ptr<AnimData2D>& animation, const EntityStatic* wearer) {
  constexpr float largest = 100;  // units of the menu for one of the animation
  spinner_->setActive(false);
  picture_->object().setActive(animation != nullptr);
  if (!animation) return;
  picture_->SetAnimData(animation);
  const MeshRenderer* shown = picture_->MeshRenderer();
  if (!shown || !shown->mesh) return;
  if (wearer) ReplaceMaterialProperties(*picture_->MeshRenderer(), *wearer);
  const Vec2 room(object().require<Widget>().size());
  const Bounds bounds = shown->mesh->bounds();
  const Vec3 size = glm::max(bounds.size(), Vec3(0.01f));
  const float scale = std::min({largest, room.x / size.x, room.y / size.y});
  Transform& place = picture_->object().transform();
  place.setPosition(Vec3(Vec2(bounds.center()) * -scale, 0));
  engine().tweens().killAll(picture_->object());
  place.setScale(Vec3(scale) * 0.6f);
  engine().tweens().to(scaleOf(picture_->object()), Vec3(scale), {.duration = 0.35, .curve = Ease::backOut});
}

void FittedAnimation::ShowMonster(const MonsterStatic& kind, bool inCostume, std::int32_t islandId) {
  loading_.stop();
  picture_->object().setActive(false);
  spinner_->setActive(true);
  loading_ = startRoutine(load(kind, inCostume, islandId));
}

Routine<> FittedAnimation::load(const MonsterStatic& kind, bool inCostume, std::int32_t islandId) {
  const auto* here =
      kind.getMonsterIslandData(islandId == -1 ? MenuSurroundings::current().currentIsland() : islandId);
  const auto monster = here ? co_await WaitForObjLoadRequest(here->IslandMonsterData) : nullptr;
  show(monster ? monster->GetDefaultAnimation(inCostume) : nullptr, &kind);
}

}  // namespace quav
