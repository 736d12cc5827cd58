#include "menus/rift/chromatic_probability_entry.h"

#include <algorithm>

#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "menus/rift/rift_odds.h"
#include "model/catalogue/entities/monster_static.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void ChromaticProbabilityEntry::describe(TypeBuilder<ChromaticProbabilityEntry>& type) {
  type.base<Component>();
  type.needs<&ChromaticProbabilityEntry::itemSprite_, &ChromaticProbabilityEntry::percentageSprite_,
             &ChromaticProbabilityEntry::percentLabel_, &ChromaticProbabilityEntry::returnTimeLabel_>();
  type.fields<&ChromaticProbabilityEntry::unlikely_, &ChromaticProbabilityEntry::likely_>();
}

void ChromaticProbabilityEntry::Init(const MonsterStatic& monster, std::int32_t chance) {
  object().setName(monster.entityName);
  showPicture(*itemSprite_, monster.AdultIconRef);
  percent_ = percentOf(chance);
  percentageSprite_->object().transform().setAngles({0, 0, 3.6f * static_cast<float>(percent_)});
  show(0);
}

void ChromaticProbabilityEntry::SetReturnTime(std::int64_t seconds) {
  returnTimeLabel_->setText(Utils::FormatTimePXNFormat(seconds));
}

void ChromaticProbabilityEntry::StartFill() { fillStart_ = engine().time(); }

void ChromaticProbabilityEntry::OnFrame() {
  if (fillStart_ < 0) return;
  const double filled = (engine().time() - fillStart_) * 100;
  if (filled >= percent_) fillStart_ = -1;
  show(static_cast<float>(std::min(filled, static_cast<double>(percent_))));
}

void ChromaticProbabilityEntry::show(float percent) {
  percentLabel_->setText(std::to_string(static_cast<int>(percent)) + "%");
  percentageSprite_->setFillAmount(percent / 100);
  percentageSprite_->setColor(interpolate(unlikely_, likely_, percent / 100));
}

}  // namespace quav
