#include "menus/hatching/blade_entry_crafting.h"

#include <algorithm>

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "localization/vyk_localization.h"

namespace quav {

void BladeEntryCrafting::describe(TypeBuilder<BladeEntryCrafting>& type) {
  type.base<Component>();
  type.needs<&BladeEntryCrafting::objectSprite_, &BladeEntryCrafting::progress_,
             &BladeEntryCrafting::remainingTimeLabel_>();
  type.fields<&BladeEntryCrafting::complete_>();
  type.operation("OnClick", &BladeEntryCrafting::OnClick);
}

void BladeEntryCrafting::Init(std::int32_t index, std::shared_ptr<Sprite> picture, std::int64_t remaining,
                              std::int64_t total) {
  index_ = index;
  totalTime_ = total;
  objectSprite_->setSprite(std::move(picture));
  UpdateTime(remaining);
}

void BladeEntryCrafting::UpdateTime(std::int64_t remaining) {
  const std::int64_t time = std::max<std::int64_t>(std::min(remaining, totalTime_), 0);
  const float open = totalTime_ > 0 ? static_cast<float>(time) / static_cast<float>(totalTime_) : 0;
  progress_->setValue(1 - open);
  remainingTimeLabel_->setText(time < 1 ? Localize_Get(complete_) : Utils::FormatTimePXNFormat(time));
}

}  // namespace quav
