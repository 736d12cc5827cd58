#pragma once

#include <string>

#include "base/event.h"
#include "engine/scene/component.h"
#include "model/player/entities/event_timer.h"

namespace quav {

class EntityStatic;
class Label;
class ServerCommand;

// What the command's offer has to say about its subject: so much off the price, or that it can be had at all,
// for which the text is a key. Empty when there is nothing to say, or the offer is over.
std::string saleText(const EntityStatic& entry, ServerCommand& command,
                     const std::string& availableText = "LABEL_AVAILABLE_MONSTER");

// That text as a tag on an entry of a list, with the time that is left. One whose text is another key tells
// of other things, such as costumes.
class GameEntitySaleTag final : public Component {
 public:
  static void describe(TypeBuilder<GameEntitySaleTag>& type);

  void DisplayOffer(const EntityStatic& entry, ServerCommand& command);  // the one that the command has
  bool IsVisible() const;
  Event<> OfferStatusChanged;  // it is over, and the tag gone

  // All tags of a list, out of the way while something is dragged.
  static void ShowAll(const SceneObject& list, bool visible);

  void OnFrame() override;

 private:
  void Tick();

  std::string availableText_ = "LABEL_AVAILABLE_MONSTER";
  Ref<Label> saleLabel_, timerLabel_;
  EventTimer window_;    // of the offer
  double nextTick_ = 0;  // when
};

}  // namespace quav
