#pragma once

#include <memory>
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Label;
class Template;

// Says beside the finger what it rests on, until it leaves.
class InfoFrameScript final : public Component {
 public:
  static void describe(TypeBuilder<InfoFrameScript>& type);
  void Init(const std::string& text);
  void OnFrame() override;

 private:
  void UpdatePosition();
  Ref<Label> label_;
};

// A button that has only a picture explains itself so when it is held.
class InfoObjectScript final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<InfoObjectScript>& type);
  void OnPressed(const PointerEvent&) override;
  void OnReleased(const PointerEvent&) override { stopRoutines(); }

 private:
  Routine<> showAfterAMoment();

  std::string text_;  // a localization key
  std::shared_ptr<Template> infoFrameTemplate_;
  Ref<InfoFrameScript> infoFrame_;
};

}  // namespace quav
