#pragma once

#include <memory>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class Label;
struct FontProperties;

// The text style that a catalogue entry carries, on a label. Without one of its own it is white with a black
// edge.
void ApplyProperties(const FontProperties& properties, Label& label);

// The dark sheet behind a menu. A click on it is told, and it can be faded away.
class UIFader final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<UIFader>& type);

  void FadeOut();
  Event<UIFader&> faderClicked;

  void OnClicked(const PointerEvent&) override { faderClicked(*this); }
};

// Makes its widget as wide as that part of the interface.
class ScaleToScreenWidth final : public Component {
 public:
  static void describe(TypeBuilder<ScaleToScreenWidth>& type);
  void OnStarted() override;

 private:
  float portionOfWidth_ = 1;
};

// Makes a title's ribbon as wide as its text needs, up to the width it was drawn with, and smaller where the
// purse stands beside it: on narrow screens.
class TitleRibbon final : public Component {
 public:
  static void describe(TypeBuilder<TitleRibbon>& type);
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  Ref<Label> text_;
  int widest_ = 0;
};

}  // namespace quav
