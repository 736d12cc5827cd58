#include "menus/missions/mission_details.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

// --- MissionDetails

void MissionDetails::describe(TypeBuilder<MissionDetails>& type) {
  type.base<Component>();
  type.needs<&MissionDetails::sure_, &MissionDetails::sureGrid_, &MissionDetails::rewardGrid_,
             &MissionDetails::timeLabel_, &MissionDetails::rewardTemplate_>();
  type.fields<&MissionDetails::alphaTween_, &MissionDetails::scaleTween_>();
  type.operation("BeginMission", &MissionDetails::BeginMission);
}

void MissionDetails::Show(const std::vector<PossibleReward>& rewards, std::int32_t seconds) {
  object().setActive(true);
  for (const Ref<Layout>& grid : {sureGrid_, rewardGrid_}) grid->clear();
  for (const PossibleReward& reward : rewards) {
    const Ref<Layout>& grid = reward.isSure ? sureGrid_ : rewardGrid_;
    rewardTemplate_->copy(scene(), &grid->object()).require<MissionRewardEntry>().Init(reward);
  }
  for (const Ref<Layout>& grid : {sureGrid_, rewardGrid_}) grid->reposition();
  sure_->setActive(std::ranges::any_of(rewards, &PossibleReward::isSure));
  timeLabel_->setText(Utils::FormatTimePXNFormat(seconds));
  alphaTween_->playForward();
  scaleTween_->playForward();
}

void MissionDetails::Hide() {
  alphaTween_->playBackward();
  scaleTween_->playBackward();
  alphaTween_->onFinishedOnce.subscribe(this, [this] {
    if (!alphaTween_->isForward()) object().setActive(false);
  });
}

// --- MissionRewardEntry

void MissionRewardEntry::describe(TypeBuilder<MissionRewardEntry>& type) {
  type.base<EntityStaticRepresentation>();
  type.needs<&MissionRewardEntry::itemSprite_, &MissionRewardEntry::percentageSprite_,
             &MissionRewardEntry::percentLabel_, &MissionRewardEntry::countLabel_>();
  type.fields<&MissionRewardEntry::rareColor_, &MissionRewardEntry::certainColor_>();
  type.operation("StartFill", &MissionRewardEntry::StartFill);
}

void MissionRewardEntry::Init(const PossibleReward& reward) {
  entityStatic = reward.item;
  share_ = reward.share;
  showPicture(*itemSprite_, reward.item->IconRef);
  percentLabel_->object().setActive(!reward.isSure);
  countLabel_->object().setActive(reward.count > 1);
  countLabel_->setText("x" + groupedNumber(reward.count));
  show(0);
}

// A full round takes a second.
void MissionRewardEntry::StartFill() {
  engine().tweens().between(*this, 0.0f, share_, [this](float part) { show(part); }, {.duration = share_});
}

void MissionRewardEntry::show(float part) {
  percentageSprite_->setFillAmount(part);
  percentageSprite_->setColor(interpolate(rareColor_, certainColor_, part));
  percentLabel_->setText(std::to_string(static_cast<int>(roundHalfEven(part * 100.0))) + "%");
}

}  // namespace quav
