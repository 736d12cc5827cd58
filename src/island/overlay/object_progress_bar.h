#pragma once

#include <set>
#include <string>

#include "engine/math.h"
#include "engine/scene/component.h"
#include "engine/tween/tweens.h"

namespace quav {

class Label;
class Panel;
class ProgressBar;
class UIGameEntity;

// Hangs over a structure and shows how far its work has come. While the structure is selected it also tells
// the time that is left.
class ObjectProgressBar : public Component {
 public:
  static void describe(TypeBuilder<ObjectProgressBar>& type);

  // The work may be that of another view, the source.
  void Init(UIGameEntity& holder, Vec2 offset, SceneObject& root, UIGameEntity& source);
  void setOrderInLayer(int order);

  void FadeIn() { fadeTo(1); }
  void FadeOut(const std::string& reason);
  void addReasonNotToFade(const std::string& reason) { noFadeReasons_.insert(reason); }

 private:
  void UpdateProgress();
  void showSelected(bool selected);
  void fadeTo(float alpha);

  Ref<UIGameEntity> target_;
  int deselectedOrder_ = 0;
  std::set<std::string> noFadeReasons_;
  TweenHandle fade_;

  Ref<Panel> panel_;
  Ref<ProgressBar> fill_;
  Ref<Label> timerLabel_;
};

}  // namespace quav
