#include "island/structures/item_result_slot.h"

#include "engine/engine.h"
#include "engine/graphics/renderers/sprite_renderer.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"
#include "model/catalogue/entities/decoration_static.h"
#include "model/catalogue/entities/monster_static.h"

namespace quav {

void ItemResultSlot::describe(TypeBuilder<ItemResultSlot>& type) {
  type.base<Component>();
  type.fields<&ItemResultSlot::standIn_>();
  type.needs<&ItemResultSlot::picture_, &ItemResultSlot::effect_>();
}

void ItemResultSlot::Init(SceneObject& view) {
  pickId_ = PickIDGenerator::GenerateIDForObject(&view);
  picture_->properties.set("_PickColor", PickIDGenerator::renderid_2_color(*pickId_));
  Clear();
}

void ItemResultSlot::setSorting(SortingLayer layer, int order) {
  for (SpriteRenderer* renderer : {picture_.get(), effect_.get()}) {
    renderer->sortingLayer = layer;
    renderer->sortingOrder = order;
  }
}

void ItemResultSlot::SetEntity(const EntityStatic& entry, double delay) {
  Clear();
  entity_ = &entry;
  const auto* decoration = dynamic_cast<const DecorationStatic*>(&entry);
  if (decoration && decoration->SmallIcon) {
    setSprite(decoration->SmallIcon);
  } else if (const auto* monster = dynamic_cast<const MonsterStatic*>(&entry)) {
    setSprite(monster->Egg);
  } else {
    icon_.load(this, entry.IconRef, [this](const AlphaSprite& icon) { setSprite(icon.sprite); });
  }
  engine().tweens().to(scaleOf(object()), Vec3(1),
                       {.duration = 0.45, .curve = Ease::backOut, .delay = delay});
}

void ItemResultSlot::Pulse(double delay) {
  engine().tweens().between(*this, 0.0f, 1, [this](float part) { flash(part); },
                            {.duration = 0.6, .curve = Ease::quadOut, .delay = delay});
}

void ItemResultSlot::Clear() {
  entity_ = nullptr;
  icon_.cancelLoad();
  engine().tweens().killAll(object());
  engine().tweens().killAll(*this);
  object().transform().setScale(Vec3(0));
  effect_->setEnabled(false);
}

// Pictures are of all sizes, the places for them are not.
void ItemResultSlot::setSprite(std::shared_ptr<Sprite> sprite) {
  constexpr float height = 0.7f;
  picture_->sprite = sprite ? std::move(sprite) : standIn_;
  if (!picture_->sprite) return;
  const float scale = height * picture_->sprite->pixelsPerUnit / picture_->sprite->size().y;
  picture_->object().transform().setScale(Vec3(scale, scale, 1));
}

// A copy that grows and fades.
void ItemResultSlot::flash(float part) {
  effect_->setEnabled(part < 1);
  effect_->sprite = picture_->sprite;
  effect_->color.a = 1 - part;
  effect_->object().transform().setScale(picture_->object().transform().scale() * (1 + part));
}

}  // namespace quav
