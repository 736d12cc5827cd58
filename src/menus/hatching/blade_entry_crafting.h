#pragma once

#include <cstdint>
#include <memory>

#include "base/event.h"
#include "engine/scene/scene_object.h"

namespace quav {

class Label;
class ProgressBar;
class Sprite;
class SpriteWidget;

// An egg in the hatchery's menu, with the time that it still takes.
class BladeEntryCrafting final : public Component {
 public:
  static void describe(TypeBuilder<BladeEntryCrafting>& type);

  void Init(std::int32_t index, std::shared_ptr<Sprite> picture, std::int64_t remaining, std::int64_t total);
  void UpdateTime(std::int64_t remaining);  // seconds

  void OnClick() { OnEntryClicked(index_); }
  Event<std::int32_t> OnEntryClicked;

 private:
  std::int32_t index_ = 0;  // in the hatchery's queue
  std::int64_t totalTime_ = 0;
  Ref<SpriteWidget> objectSprite_;
  Ref<ProgressBar> progress_;
  Ref<Label> remainingTimeLabel_;
  std::string complete_;  // the key of what is said then
};

}  // namespace quav
