#pragma once

#include <vector>

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class DraggableUIElement;

// Elements that are dragged together: the others trail behind the one that was grabbed.
class DraggableUIGroup final : public Component {
 public:
  static constexpr float DRAGGABLE_GROUP_RADIUS = 100;  // how far behind, in units of the interface

  static void describe(TypeBuilder<DraggableUIGroup>& type) { type.base<Component>(); }

  void AddMember(DraggableUIElement& member);
  void RemoveMember(DraggableUIElement& member);
  void RemoveAll();
  void DestroyGroup();  // with its members
  void ResizeAll();
  void LockGroup() { setLocked(true); }
  void UnlockGroup() { setLocked(false); }

  void OnAppPaused(bool paused) override;
  void OnDestroyed() override;

 private:
  void setLocked(bool locked);
  void grabbed(DraggableUIElement& member);
  void dragged(DraggableUIElement& member, Vec2 step);
  void dropped(DraggableUIElement& member);
  void sendOthersHome();
  template <class Call>
  void forOthers(const Call& call);

  std::vector<Ref<DraggableUIElement>> members_;
  Ref<DraggableUIElement> grabbedElement_;
  Ref<SceneObject> trailAnchor_;  // what the others hang on
};

}  // namespace quav
