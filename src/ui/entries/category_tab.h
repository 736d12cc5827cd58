#pragma once

#include <array>
#include <memory>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"
#include "model/catalogue/entities/entity_type.h"

namespace quav {

class Label;
class Material;
class SceneObject;
class SpriteWidget;
class Toggle;

// A tab of the shop that shows one type of entries. A badge counts those that a new level has brought and the
// player could have here.
class CategoryTab final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<CategoryTab>& type);

  EntityType entityType = EntityType::MONSTER;
  Event<EntityType> CategorySelected;

  void SetEnabled(bool enabled);  // grey otherwise, without a badge
  bool IsEnabled() const { return tabEnabled_; }
  void SetTouchEnabled(bool enabled);
  Toggle& ToggleComponent() const;

  void OnCreated() override;
  void OnPressed(const PointerEvent&) override { showPressed(true); }
  void OnReleased(const PointerEvent&) override { showPressed(false); }

 private:
  void ValueChanged(bool on);
  void showPressed(bool pressed);
  void UpdateNewItemNotification();

  bool tabEnabled_ = true;
  Ref<SpriteWidget> frame_, backing_, icon_;
  std::shared_ptr<Material> disabledLook_;
  Ref<SceneObject> newItemNotification_;
  Ref<Label> newItemLabel_;
};

}  // namespace quav
