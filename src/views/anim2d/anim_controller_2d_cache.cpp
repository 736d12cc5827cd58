/*
 * Hands out shared animation controllers with a count of their users and moves them on. Acquire()
 * looks for an item with the same data and properties before making one, Release() removes it when
 * the count reaches zero, and OnLateFrame() updates every second item, the two halves taking
 * turns.
 */
#include "views/anim2d/anim_controller_2d_cache.h"

#include <algorithm>

namespace quav {

std::shared_ptr<AnimController2DCache::Item> AnimController2DCache::Acquire(
    const std::shared_ptr<AnimData2D>& animdata, const std::optional<AnimData2DProperties>& properties) {
  for (const auto& item : items_) {
    if (item->controller->AnimData() != animdata || item->properties != properties) continue;
    ++item->RefCounter;
    return item;
  }
  const auto item = std::make_shared<Item>(AnimController2D::Create(), properties);
  item->controller->Init(animdata);
  if (properties) item->controller->ApplyAnimProperties(*properties);
  item->controller->setCurrentTime(0);
  items_.push_back(item);
  return item;
}

void AnimController2DCache::Release(const std::shared_ptr<Item>& item) {
  if (--item->RefCounter > 0) return;
  const auto place = std::ranges::find(items_, item);
  if (place == items_.end()) return;
  // The last one takes its place.
  std::iter_swap(place, items_.end() - 1);
  items_.pop_back();
}

void AnimController2DCache::OnLateFrame() {
  const auto delta = static_cast<float>(engine().delta());
  const auto items = items_;  // who hears of an update may acquire and release
  // After frames of 16 and 20 ms, the half whose turn comes in the second gets 36 ms, so it loses
  // no time by waiting.
  for (std::size_t i = first_; i < items.size(); i += 2) items[i]->controller->OnFrame(delta + last_);
  last_ = delta;
  first_ = 1 - first_;
}

}  // namespace quav
