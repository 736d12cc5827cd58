#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "foundation/singletons/singleton_behaviour.h"
#include "views/anim2d/anim_controller_2d.h"

namespace quav {

// Lets all who show the same animation in the same way share one controller and its mesh. Half of the
// controllers move in each frame, by the time of two.
class AnimController2DCache : public SingletonBehaviour<AnimController2DCache> {
 public:
  static void describe(TypeBuilder<AnimController2DCache>& type) { type.base<Component>(); }

  struct Item {
    std::shared_ptr<AnimController2D> controller;
    std::optional<AnimData2DProperties> properties;
    int RefCounter = 1;
  };

  // Everybody who acquires an item releases it once.
  std::shared_ptr<Item> Acquire(const std::shared_ptr<AnimData2D>& animdata,
                                const std::optional<AnimData2DProperties>& properties);
  void Release(const std::shared_ptr<Item>& item);
  const std::vector<std::shared_ptr<Item>>& items() const { return items_; }

  void OnLateFrame() override;

 private:
  std::vector<std::shared_ptr<Item>> items_;
  std::size_t first_ = 0;  // the even or the odd ones
  float last_ = 0;         // how long the frame before was
};

}  // namespace quav
