#pragma once

#include <memory>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/scene_object.h"
#include "model/player/entities/inventory_entity.h"

namespace quav {

class Camera;
class Label;
class SpriteWidget;
class Template;

// Something that the player has gained, on its way in a high curve from where it was to where it is counted.
class CollectedItem : public Component {
 public:
  static void describe(TypeBuilder<CollectedItem>& type);

  // The trail is a template of particles, or none.
  void Init(const SceneObject& origin, SceneObject& target, const InventoryEntity& item,
            const Template* trail = nullptr);
  void DisplayQuantity();  // stays behind, and fades
  const InventoryEntity& inventoryEntity() const { return item_; }

  Event<CollectedItem&> TweenStarted;
  Event<CollectedItem&> TweenCompleted;  // it has landed, or nobody will see the rest

  void OnFrame() override;

  // Between two points of the screen, over a third that lies aside and above.
  static Vec2 onCurve(Vec2 from, Vec2 to, float part);

 private:
  void follow(float part);
  void arrive();

  InventoryEntity item_;
  Vec3 origin_{0};
  Ref<Camera> originCamera_, targetCamera_;
  Ref<SceneObject> target_;
  double timeCreated_ = 0;

  float travelTime_ = 0.8f;
  Ref<SpriteWidget> sprite_;
  Ref<Label> quantityLabel_;
};

}  // namespace quav
