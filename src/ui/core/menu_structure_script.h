#pragma once

#include <vector>

#include "ui/core/menu_script.h"

namespace quav {

class EntitySpriteAnchors;

// A menu about a structure, with elements of its own at the points that the structure's picture has for them:
// slots to drop monsters on, marks of what is going on there.
class MenuStructureScript : public MenuScript {
 public:
  static void describe(TypeBuilder<MenuStructureScript>& type) { type.base<MenuScript>(); }
  void OnStarted() override;
  void OnDestroyed() override { removePoints(); }

 protected:
  void Pop() override;

  std::vector<Ref<SceneObject>> dropPoints;  // first the points of all sets, then the marks

 private:
  void removePoints();
  void GatherDropPoints(const EntitySpriteAnchors& points);
  void DrawActivityPoints(const EntitySpriteAnchors& points);
};

}  // namespace quav
