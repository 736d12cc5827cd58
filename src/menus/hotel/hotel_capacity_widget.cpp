#include "menus/hotel/hotel_capacity_widget.h"

#include <algorithm>

#include "base/format.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/progress_bar.h"
#include "island/entities/ui_monster.h"
#include "island/game_state_manager.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/monster_static.h"
#include "model/rules/space.h"

namespace quav {

void HotelCapacityWidget::describe(TypeBuilder<HotelCapacityWidget>& type) {
  type.base<Component>();
  type.needs<&HotelCapacityWidget::presetCapacity_, &HotelCapacityWidget::additionalCapacity_,
             &HotelCapacityWidget::capacityLabel_>();
}

void HotelCapacityWidget::OnStarted() {
  defaultTint_ = additionalCapacity_->foreground()->color();
  UpdateCapacity();
}

void HotelCapacityWidget::UpdateCapacity() {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  maxCapacity_ = storageBedCount(player, island);
  usedCapacity_ = totalStoring_ = usedStorageBeds(player, island);
  show(*presetCapacity_, usedCapacity_);
  show(*additionalCapacity_, 0);
  capacityLabel_->setText(
      formatText("{0}: {1} / {2}", Localize_Get("STAT_TITLE_BEDS"), usedCapacity_, maxCapacity_));
}

void HotelCapacityWidget::SetNewStoringQuantity(const std::vector<Ref<UIMonster>>& guests) {
  totalStoring_ = usedCapacity_;
  for (const Ref<UIMonster>& guest : guests) {
    if (guest) totalStoring_ += guest->kind().beds;
  }
  show(*additionalCapacity_, totalStoring_);
  capacityLabel_->setText(formatText("{0} / {1}", totalStoring_, maxCapacity_));
  additionalCapacity_->foreground()->setColor(isOverfull() ? Color{1, 0, 0, 1} : defaultTint_);
}

void HotelCapacityWidget::show(ProgressBar& bar, std::int32_t beds) const {
  const float part = maxCapacity_ > 0 ? static_cast<float>(beds) / static_cast<float>(maxCapacity_) : 0;
  bar.setValue(std::clamp(part, 0.0f, 1.0f));
}

}  // namespace quav
