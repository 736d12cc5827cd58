#pragma once

#include <cstdint>

#include "base/event.h"
#include "engine/ui/pointer_listener.h"
#include "model/player/entities/inventory_entity.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {

class DraggableUIElement;
class Label;
class ScrollView;
class SpriteWidget;

// A tile with an item of the player, or with one stack of it. It can be tapped; a list that wants its picture
// dragged elsewhere says so.
class VaultEntryScript final : public EntityStaticRepresentation, public PointerListener {
 public:
  static void describe(TypeBuilder<VaultEntryScript>& type);

  void Init(const InventoryEntity& item);                          // all of it
  void Init(const InventoryEntity& item, std::int64_t stackSize);  // one stack
  void SetEmpty();                                                 // nothing lies there
  void SetScrollView(ScrollView* view);
  void SetDraggable(bool draggable);
  void SetSelected(bool selected);  // its look

  Event<VaultEntryScript&> ElementSelected;
  Event<VaultEntryScript&> ElementGrabbed, ElementDropped, ElementDragged;
  Ref<DraggableUIElement> draggable;  // its picture

  void OnClicked(const PointerEvent&) override { ElementSelected(*this); }
  void OnCreated() override;

 private:
  Ref<SpriteWidget> itemSprite_;
  Ref<SceneObject> countWidget_, selection_;
  Ref<Label> countLabel_;
};

}  // namespace quav
