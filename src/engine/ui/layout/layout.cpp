#include "engine/ui/layout/layout.h"

#include "base/merge_sort.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/ui/scrolling/glide.h"

namespace quav {

void Layout::describe(TypeBuilder<Layout>& type) {
  type.base<Component>();
  type.fields<&Layout::smooth, &Layout::repositioned>();
  type.operation("Reposition", &Layout::reposition);
}

Layout::Children Layout::children() const {
  Children children;
  for (SceneObject* child : object().children()) {
    if (child->activeSelf()) children.push_back(child);
  }
  if (comparison) {
    mergeSort(children, [&](const SceneObject* a, const SceneObject* b) { return comparison(*a, *b); });
  }
  return children;
}

void Layout::add(SceneObject& child) {
  child.setParent(&object());
  reposition();
}

void Layout::clear() {
  while (!object().children().empty()) object().children().front()->destroy();
}

void Layout::reposition() { layOut(smooth); }
void Layout::repositionAtOnce() { layOut(false); }

void Layout::layOut(bool smoothly) {
  const Children children = this->children();
  const std::vector<Vec2> places = this->places(children);
  moves_.clear();
  for (std::size_t i = 0; i < children.size(); ++i) {
    Transform& transform = children[i]->transform();
    const Vec3 target(places[i], transform.position().z);
    if (target == transform.position()) continue;
    if (smoothly) {
      moves_.push_back({children[i], target});
    } else {
      transform.setPosition(target);
    }
  }
  repositioned();
}

void Layout::OnStarted() { repositionAtOnce(); }

void Layout::OnLateFrame() {
  constexpr float strength = 15;
  std::erase_if(moves_, [&](const Move& move) {
    if (!move.child || move.child->parent() != &object()) return true;
    Vec3 position = move.child->transform().position();
    const bool arrived = glide(position, move.target, strength, engine().delta());
    move.child->transform().setPosition(position);
    return arrived;
  });
}

}  // namespace quav
