#include "ui/core/menu_structure_script.h"

#include "engine/scene/template.h"
#include "ui/core/ui_manager.h"
#include "ui/widgets/followers.h"
#include "ui/widgets/sprite_anchors.h"

namespace quav {
namespace {

// Makes the set's object at each of its points, for sets on the interface.
template <class Made>
void makeAt(const EntitySpriteAnchors& points, SceneObject& parent, const Made& made) {
  for (const EntityAnchorSet& set : points.anchorSets) {
    if (set.location != EntityAnchorSet::AnchorLocation::HUD || !set.objectToCreate) continue;
    for (const Vec2 point : set.dropPoints) {
      SceneObject& object = set.objectToCreate->copy(parent.scene(), &parent);
      object.getOrAdd<UIFollowPosition>().Init(points.DropPointToWorldPos(point));
      made(object);
    }
  }
}

}  // namespace

void MenuStructureScript::OnStarted() {
  const auto* points = target && !isClosing() ? target->get<EntitySpriteAnchors>() : nullptr;
  if (points) {
    GatherDropPoints(*points);
    DrawActivityPoints(*points);
  }
  MenuScript::OnStarted();
}

void MenuStructureScript::GatherDropPoints(const EntitySpriteAnchors& points) {
  makeAt(points, object(), [this](SceneObject& slot) { dropPoints.emplace_back(slot); });
}

// What knows the structure is drawn once more below the HUD, where it stays while menus come and go.
void MenuStructureScript::DrawActivityPoints(const EntitySpriteAnchors& points) {
  const auto manager = UIManager::Instance();
  if (!manager || !manager->hudPanel) return;
  makeAt(points, *manager->hudPanel, [this](SceneObject& mark) {
    auto* anchor = mark.get<SpriteAnchor>();
    if (!anchor) return mark.destroy();
    anchor->Init(*target);
    dropPoints.emplace_back(mark);
  });
}

void MenuStructureScript::Pop() {
  MenuScript::Pop();
  removePoints();
}

void MenuStructureScript::removePoints() {
  for (const auto& point : dropPoints) {
    if (point) point->destroy();
  }
  dropPoints.clear();
}

}  // namespace quav
