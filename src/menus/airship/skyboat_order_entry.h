#pragma once

#include <cstdint>
#include <memory>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/routine.h"
#include "engine/scene/scene_object.h"

namespace quav {

class DraggableUIElement;
class EntityStatic;
class Label;
class Layout;
class PlayerMarket;
class Quest;
class ServerCommand;
class SpriteWidget;
class Template;

// The stall of the player whose island is shown, where friends find what parts they can help with; none when
// it is not known.
std::shared_ptr<const PlayerMarket> shownMarket();
// Whether a part has been packed, by the player or by a friend.
bool isFilled(const Quest& part);

// A part of the airship's order: an item, how many of it, and what the part pays. Its icon can be dragged
// into the crate. Friends can be asked for help, and see the same where they are.
class SkyboatOrderEntry final : public Component {
 public:
  static void describe(TypeBuilder<SkyboatOrderEntry>& type);

  void Init(std::shared_ptr<Quest> part);
  void UpdateStatus();
  void SetOrderComplete();

  // What packs it, as of now: a friend brings only what was asked for. None when there is nothing to do.
  std::shared_ptr<ServerCommand> getCommand() const;
  bool RequestingHelp() const;
  const std::shared_ptr<Quest>& Order() const { return order_; }
  const EntityStatic* entityStatic() const;

  Event<SkyboatOrderEntry&> OrderDropped;
  Event<> OrderHelpAccepted;
  Ref<DraggableUIElement> itemSprite;

  void OnDestroyed() override;

 private:
  void UpdateRequirementCount();
  bool CollectHelp();
  void ToggleHelpRequest() { startRoutine(requestHelp()); }
  Routine<> requestHelp();

  std::shared_ptr<Quest> order_;
  bool complete_ = false;
  bool isHeld_ = false;  // its picture, by the player

  std::shared_ptr<Template> rewardTemplate_;
  Ref<Layout> rewardGrid_;
  Ref<SceneObject> requestHelpButton_;
  Ref<SpriteWidget> backingSprite_;
  Ref<Label> itemName_, orderRequirements_, helpRequested_;
  Color completeBackingColor_, helpRequestedBackingColor_;
};

}  // namespace quav
