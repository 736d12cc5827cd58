#include "menus/hud/collected_item.h"

#include <cmath>

#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/sprite_widget.h"
#include "island/game_state_manager.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/core/island_camera.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/small_widgets.h"

namespace quav {

void CollectedItem::describe(TypeBuilder<CollectedItem>& type) {
  type.base<Component>();
  type.fields<&CollectedItem::travelTime_>();
  type.needs<&CollectedItem::sprite_, &CollectedItem::quantityLabel_>();
}

void CollectedItem::Init(const SceneObject& origin, SceneObject& target, const InventoryEntity& item,
                         const Template* trail) {
  item_ = item;
  if (trail) trail->copy(scene(), &object());
  GameStateManager::Instance().OnIslandLoadBegin.subscribe(this, &CollectedItem::arrive);
  timeCreated_ = engine().time();
  origin_ = origin.transform().worldPosition();
  target_ = target;
  originCamera_ = Camera::showing(origin);
  targetCamera_ = Camera::showing(target);
  if (const EntityStatic* entry = item.entity) showPicture(*sprite_, entry->IconRef);
  quantityLabel_->object().setActive(false);

  // Things on an island look smaller from farther away.
  const IslandCamera* island = IslandCamera::main(scene());
  const float afar = island ? 1 - 0.8f * island->zoom().current : 1;
  const Ref<Camera> own = Camera::showing(object());
  auto& scale = object().require<TweenScale>();
  scale.from = Vec3(originCamera_ == own ? 1 : afar);
  scale.to = Vec3(targetCamera_ == own ? 1 : afar);
  scale.playFromStart();
  follow(0);
  TweenStarted(*this);
}

void CollectedItem::OnFrame() {
  const auto part = static_cast<float>((engine().time() - timeCreated_) / travelTime_);
  part < 1 && target_ ? follow(part) : arrive();
}

void CollectedItem::arrive() {
  if (object().isLeaving()) return;
  TweenCompleted(*this);
  object().destroy();
}

Vec2 CollectedItem::onCurve(Vec2 from, Vec2 to, float part) {
  const Vec2 way = to - from;
  const Vec2 top = from + 0.5f * way + 0.75f * Vec2(way.y > 0 ? -way.x : way.x, std::abs(way.y));
  const float rest = 1 - part;
  return rest * rest * from + 2 * part * rest * top + part * part * to;
}

void CollectedItem::follow(float part) {
  const Camera* own = Camera::showing(object());
  if (!own || !originCamera_ || !targetCamera_) return;
  const Vec2 from(originCamera_->worldToViewport(origin_));
  const Vec2 to(targetCamera_->worldToViewport(target_->transform().worldPosition()));
  const Vec3 place = own->viewportToWorld(Vec3(onCurve(from, to, part), 0));
  object().transform().setPosition(Vec3(Vec2(object().parent()->transform().pointToLocal(place)), 0));
}

void CollectedItem::DisplayQuantity() {
  SceneObject& number = quantityLabel_->object();
  number.setActive(true);
  quantityLabel_->setText("+" + std::to_string(item_.count));
  if (const EntityStatic* entry = item_.entity) ApplyProperties(entry->fontProperties, *quantityLabel_);
  number.setParent(object().parent());
  number.transform().setScale(Vec3(1));
  Tweens& tweens = engine().tweens();
  tweens.to(positionOf(number), number.transform().position() + Vec3(0, 50, 0),
            {.duration = 1, .curve = Ease::quadOut, .onCompleted = [&number] { number.destroy(); }});
  tweens.to(alphaOf(*quantityLabel_), 0, {.duration = 0.5, .curve = Ease::quadIn, .delay = 0.4});
}

}  // namespace quav
