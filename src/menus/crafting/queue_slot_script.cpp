#include "menus/crafting/queue_slot_script.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/tween/tweens.h"
#include "engine/ui/button.h"
#include "engine/ui/sprite_widget.h"
#include "foundation/util/utils.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/widgets/fading_part.h"

namespace quav {

float QueueSlotScript::Work::completion() const {
  if (required < 1) return hasBegun() ? 1 : 0;
  return std::clamp(static_cast<float>(elapsed) / static_cast<float>(required), 0.0f, 1.0f);
}

void QueueSlotScript::describe(TypeBuilder<QueueSlotScript>& type) {
  type.base<Component>();
  type.needs<&QueueSlotScript::slot, &QueueSlotScript::cancelButton, &QueueSlotScript::purchaseButton,
             &QueueSlotScript::frame_, &QueueSlotScript::highlight_, &QueueSlotScript::itemSprite_,
             &QueueSlotScript::fill_, &QueueSlotScript::quantity_, &QueueSlotScript::timerLabel_,
             &QueueSlotScript::costLabel_, &QueueSlotScript::looks_>();
}

void QueueSlotScript::OnCreated() { iconPlace_ = itemSprite_->object().transform().position(); }

void QueueSlotScript::show(const std::optional<Work>& work, bool canCancel) {
  SetItem(work ? work->product : nullptr, work ? work->count : 1);
  work_ = work;
  const bool isActive = work && work->hasBegun() && !work->isDone();
  constexpr float activeScale = 1.15f;
  frame_->transform().setScale(Vec3(isActive ? activeScale : 1));
  fill_->setFillAmount(work ? work->completion() : 0);
  timerLabel_->setText(isActive ? Utils::FormatTimePXNFormat(work->required - work->elapsed) : "");
  const bool offersCancel = canCancel && work && !work->hasBegun();
  if (offersCancel != std::exchange(offersCancel_, offersCancel))
    cancelButton->object().require<FadingPart>().Show(offersCancel);
}

void QueueSlotScript::SetItem(const EntityStatic* product, std::int64_t count) {
  const bool isSame = work_ ? work_->product == product && work_->count == count : !product;
  if (isSame) return;
  showPicture(*itemSprite_, product ? product->IconRef : SpriteRef());
  itemSprite_->object().setActive(product != nullptr);
  quantity_->object().setActive(count != 1);
  quantity_->setText("x" + std::to_string(count));
}

void QueueSlotScript::SetHighlight(Highlight highlight) {
  highlight_->setActive(highlight == Highlight::target);
  looks_->setAlpha(highlight == Highlight::others ? 0.5f : 1);
}

void QueueSlotScript::Lock(std::int64_t price) {
  locked_ = true;
  purchaseButton->object().setActive(true);
  costLabel_->setText(std::to_string(price));
}

void QueueSlotScript::Unlock() {
  locked_ = false;
  purchaseButton->object().setActive(false);
}

void QueueSlotScript::slideFrom(const QueueSlotScript& other) {
  Transform& icon = itemSprite_->object().transform();
  icon.setWorldPosition(other.itemSprite_->object().transform().worldPosition());
  engine().tweens().to(positionOf(itemSprite_->object()), iconPlace_,
                       {.duration = 0.5, .curve = Ease::quadOut});
}

}  // namespace quav
