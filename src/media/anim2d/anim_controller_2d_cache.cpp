#include "media/anim2d/anim_controller_2d_cache.h"

#include <utility>

namespace quav {

std::shared_ptr<AnimController2D> AnimController2DCache::Acquire(
    const std::shared_ptr<AnimData2D>& animdata, const std::optional<AnimData2DProperties>& properties) {
  for (const Item& item : items_) {
    const auto controller = item.controller.lock();
    if (controller && controller->AnimData() == animdata && item.properties == properties) return controller;
  }
  const auto controller = AnimController2D::Create();
  controller->Init(animdata);
  controller->setCurrentTime(0);
  if (properties) controller->ApplyAnimProperties(*properties);
  items_.push_back({controller, properties, std::exchange(next_, !next_)});
  return controller;
}

std::vector<std::shared_ptr<AnimController2D>> AnimController2DCache::controllers() const {
  std::vector<std::shared_ptr<AnimController2D>> controllers;
  for (const Item& item : items_) {
    if (auto controller = item.controller.lock()) controllers.push_back(std::move(controller));
  }
  return controllers;
}

void AnimController2DCache::OnLateFrame() {
  std::erase_if(items_, [](const Item& item) { return item.controller.expired(); });
  std::vector<std::shared_ptr<AnimController2D>> moving;  // who hears of an update may acquire others
  for (Item& item : items_) {
    if (std::exchange(item.moves, !item.moves)) moving.push_back(item.controller.lock());
  }
  const auto delta = static_cast<float>(engine().delta());
  for (const auto& controller : moving) controller->OnFrame(delta + last_);
  last_ = delta;
}

}  // namespace quav
