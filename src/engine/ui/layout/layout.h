#pragma once

#include <functional>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

// Puts the shown children of its object in order: once at the start, and whenever it is asked to.
class Layout : public Component {
 public:
  using Children = std::vector<SceneObject*>;
  // Below 0 when the first comes first, 0 when it does not matter. It may contradict itself.
  using Comparison = std::function<int(const SceneObject&, const SceneObject&)>;

  static void describe(TypeBuilder<Layout>& type);

  Comparison comparison;  // the order of the tree when there is none
  bool smooth = false;    // children glide to their new places

  // Those that are laid out, in that order.
  Children children() const;
  void add(SceneObject& child);  // as the last, and lays out
  void clear();                  // destroys all children, hidden ones too
  void reposition();
  void repositionAtOnce();  // smooth or not

  Event<> repositioned;  // raised inside the call

  void OnStarted() override;
  void OnLateFrame() override;

 protected:
  // Where each of them belongs, in this object's space.
  virtual std::vector<Vec2> places(const Children& children) const = 0;

 private:
  void layOut(bool smoothly);

  struct Move {
    Ref<SceneObject> child;
    Vec3 target;
  };
  std::vector<Move> moves_;
};

}  // namespace quav
