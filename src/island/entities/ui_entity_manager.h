#pragma once

#include <vector>

#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class UIGameEntity;

// Lets the views of the island tick: the selected one in every frame, the others in turn, all of them about
// once a second.
class UIEntityManager : public SingletonBehaviour<UIEntityManager> {
 public:
  static void describe(TypeBuilder<UIEntityManager>& type) { type.base<Component>(); }

  void Add(UIGameEntity& view) { entities_.emplace_back(view); }
  void Remove(const UIGameEntity& view);
  void Clear() { entities_.clear(); }

  void OnLateFrame() override;

 private:
  std::vector<Ref<UIGameEntity>> entities_;
  std::size_t currentIdx_ = 0;  // where the next frame goes on
};

}  // namespace quav
