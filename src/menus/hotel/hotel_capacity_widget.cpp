#include "menus/hotel/hotel_capacity_widget.h"

#include <algorithm>

#include "base/format.h"
#include "client/game_server_state.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/sprite_widget.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/monster_static.h"
#include "model/rules/space.h"
#include "views/entities/ui_monster.h"
#include "world/game_state_manager.h"

namespace quav {

void HotelCapacityWidget::describe(TypeBuilder<HotelCapacityWidget>& type) {
  type.base<Component>();
  type.needs<&HotelCapacityWidget::presetCapacitySprite_, &HotelCapacityWidget::additionalCapacitySprite_,
             &HotelCapacityWidget::capacityLabel_>();
}

void HotelCapacityWidget::OnStarted() {
  defaultTint_ = additionalCapacitySprite_->color();
  UpdateCapacity();
}

void HotelCapacityWidget::UpdateCapacity() {
  const PlayerState& player = *GameServerState::Instance().activePlayer;
  const std::int32_t island = GameStateManager::Instance().GetCurrentIslandId();
  maxCapacity_ = storageBedCount(player, island);
  presetCapacity_ = totalStoring_ = usedStorageBeds(player, island);
  show(*presetCapacitySprite_, presetCapacity_);
  show(*additionalCapacitySprite_, 0);
  capacityLabel_->setText(
      formatText("{0}: {1} / {2}", Localize_Get("STAT_TITLE_BEDS"), presetCapacity_, maxCapacity_));
}

void HotelCapacityWidget::SetNewStoringQuantity(const std::vector<Ref<UIMonster>>& guests) {
  totalStoring_ = presetCapacity_;
  for (const Ref<UIMonster>& guest : guests) {
    if (guest) totalStoring_ += guest->kind().beds;
  }
  show(*additionalCapacitySprite_, totalStoring_);
  capacityLabel_->setText(formatText("{0} / {1}", totalStoring_, maxCapacity_));
  additionalCapacitySprite_->setColor(isOverfull() ? Color{1, 0, 0} : defaultTint_);
}

void HotelCapacityWidget::show(SpriteWidget& bar, std::int32_t beds) const {
  const float part = maxCapacity_ > 0 ? static_cast<float>(beds) / static_cast<float>(maxCapacity_) : 0;
  bar.setFillAmount(std::clamp(part, 0.0f, 1.0f));
}

}  // namespace quav
