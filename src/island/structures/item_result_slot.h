#pragma once

#include "engine/graphics/layers.h"
#include "foundation/content/alpha_sprite_loader.h"
#include "media/picking/pick_id_generator.h"

namespace quav {

class EntityStatic;
class SpriteRenderer;

// A place on a structure where something that it has made waits for the player.
class ItemResultSlot : public Component {
 public:
  static void describe(TypeBuilder<ItemResultSlot>& type);

  void Init(SceneObject& view);  // which is what a finger on the slot means
  void setSorting(SortingLayer layer, int order);

  // --- what it shows: a monster by its egg, and what has no picture by that of the template
  const EntityStatic* Entity() const { return entity_; }    // none while it is empty
  void SetEntity(const EntityStatic& entry, double delay);  // which pops up
  void Pulse(double delay);                                 // and glows once
  void Clear();

  std::int32_t queueIndex = 0;  // of that thing, in the structure's queue

 private:
  void setSprite(std::shared_ptr<Sprite> sprite);
  void flash(float part);

  const EntityStatic* entity_ = nullptr;
  AlphaSpriteLoader icon_;
  PickId pickId_;

  std::shared_ptr<Sprite> standIn_;
  Ref<SpriteRenderer> picture_, effect_;
};

}  // namespace quav
