#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {

class Label;
class Layout;
class SpriteWidget;

// An item that something asks for: how many the player has, in red while that is too few, and how many it
// takes.
class OrderRequirementEntry final : public EntityStaticRepresentation {
 public:
  static void describe(TypeBuilder<OrderRequirementEntry>& type);

  // Without `fitBounds` the numbers take the room they need.
  void Init(const EntityStatic& entity, std::int64_t count, bool fitBounds);
  void RefreshCount();
  void CleanUp();  // the icon may be elsewhere, being dragged

  Event<OrderRequirementEntry&> EntryGrabbed, EntryDropped;
  Ref<SpriteWidget> itemSprite;

 private:
  static constexpr std::size_t MAX_STRING_LINE_LENGTH = 5;

  std::int64_t owned() const;

  std::string separator_ = "/";  // between the two numbers
  Ref<Label> requiredLabel_, ownedLabel_;
  Ref<SceneObject> checkmark_;
  Ref<Layout> labelTable_;
};

}  // namespace quav
