#pragma once

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class Label;

// Reveals the text of the label on its object, one character after another, from the moment it is activated.
class Typewriter : public Component {
 public:
  static void describe(TypeBuilder<Typewriter>& type);

  float charactersPerSecond = 30;
  // After the last character, or when somebody cut it short.
  Event<> finished;

  bool isTyping() const { return typing_; }
  void restart();
  // Shows all that is left. Does nothing when it has finished already.
  void finishNow();

  void OnActivated() override { restart(); }
  void OnFrame() override;
  void OnDeactivated() override;

 private:
  Label& label() const;

  bool typing_ = false;
  double shown_ = 0;
};

}  // namespace quav
