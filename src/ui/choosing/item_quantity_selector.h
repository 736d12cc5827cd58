#pragma once

#include <string>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Button;
class EntityStatic;
class Label;
class Slider;
class SpriteWidget;
class TextInput;

// Picks how many of an item: by buttons, by writing, and by a slider if there is one. Whoever holds a button
// goes on counting, faster and faster.
class ItemQuantitySelector : public Component {
 public:
  static void describe(TypeBuilder<ItemQuantitySelector>& type);

  void Init(const EntityStatic& entity);  // with none of it
  // Above the warning, if that is 0 or more, the count is coloured.
  void SetRange(int min, int max, int warning = -1);
  void setCount(int count);
  int Count() const { return count_; }
  const EntityStatic* Entity() const { return entityStatic_; }

  Event<int> QuantityChanged;

  // --- for the template's controls
  void IncrementCount() { countBy(1); }
  void DecrementCount() { countBy(-1); }
  void SliderValueChanged();
  void TextInputUpdated(const std::string& text);

  void OnFrame() override;
  void OnDeactivated() override { held_ = 0; }

 private:
  void countBy(int step);
  void show();

  Ref<Button> plusButton_, minusButton_;
  Ref<SpriteWidget> itemSprite_;
  Ref<Label> quantityLabel_;
  Ref<TextInput> quantityInput_;
  Ref<Slider> slider_;
  Color originalTextTint_, warningTextTint_{1, 0.48f, 0.42f, 1};

  const EntityStatic* entityStatic_ = nullptr;
  int count_ = 0, min_ = 0, max_ = 99, warning_ = -1;
  double held_ = 0, counted_ = 0;  // seconds of the press, and what was counted in it
  bool isShowing_ = false;         // the controls tell of changes that come from here, too
};

}  // namespace quav
