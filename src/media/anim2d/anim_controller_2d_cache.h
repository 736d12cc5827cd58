#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "foundation/singletons/singleton_behaviour.h"
#include "media/anim2d/anim_controller_2d.h"

namespace quav {

// Lets all who show the same animation in the same way share one controller and its mesh, and forgets it when
// nobody does. Half of the controllers move in each frame, by the time of two.
class AnimController2DCache : public SingletonBehaviour<AnimController2DCache> {
 public:
  static void describe(TypeBuilder<AnimController2DCache>& type) { type.base<Component>(); }

  std::shared_ptr<AnimController2D> Acquire(const std::shared_ptr<AnimData2D>& animdata,
                                            const std::optional<AnimData2DProperties>& properties);
  std::vector<std::shared_ptr<AnimController2D>> controllers() const;

  void OnLateFrame() override;

 private:
  struct Item {
    std::weak_ptr<AnimController2D> controller;
    std::optional<AnimData2DProperties> properties;
    bool moves;  // in the next frame
  };
  std::vector<Item> items_;
  bool next_ = false;  // of the two halves, the one that a new controller joins
  float last_ = 0;     // how long the frame before was
};

}  // namespace quav
