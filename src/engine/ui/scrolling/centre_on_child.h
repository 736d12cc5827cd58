#pragma once

#include "base/event.h"
#include "engine/scene/component.h"

namespace quav {

class ScrollView;

// Keeps one child of its object in the middle of the scroll view around it: after each drag the one that lies
// nearest, or would after the momentum of the drag.
class CentreOnChild : public Component {
 public:
  static void describe(TypeBuilder<CentreOnChild>& type);

  float strength = 8;  // of the pull to the middle

  void centreOn(SceneObject& child);
  void recentre();  // on the nearest
  SceneObject* centred() const { return centred_.get(); }

  Event<SceneObject*> childCentred;  // as soon as it is chosen
  Event<> finished;                  // when it has arrived

  void OnStarted() override;

 private:
  ScrollView& view() const;

  Ref<SceneObject> centred_;
};

}  // namespace quav
