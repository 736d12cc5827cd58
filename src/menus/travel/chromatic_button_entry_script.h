#pragma once

#include <memory>

#include "base/event.h"
#include "engine/graphics/sprite.h"
#include "engine/scene/component.h"
#include "model/catalogue/entities/chromatic_color.h"

namespace quav {

class MonsterStatic;
class SpriteWidget;

// A button that stands for one of a monster's colours.
class ChromaticButtonEntryScript final : public Component {
 public:
  static void describe(TypeBuilder<ChromaticButtonEntryScript>& type);

  void Init(const MonsterStatic* monster, bool clickable);  // none leaves it as the template has it
  void SetSelected(bool selected);

  void NotifyClick() { clicked(colour); }
  Event<ChromaticColor> clicked;

  ChromaticColor colour = ChromaticColor::Original;

 private:
  Ref<SpriteWidget> icon_;
  Ref<SceneObject> selectedIcon_;
  std::shared_ptr<Sprite> red_, blue_, green_, purple_, orange_, yellow_;
};

}  // namespace quav
