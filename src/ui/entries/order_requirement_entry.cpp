#include "ui/entries/order_requirement_entry.h"

#include <cmath>

#include "base/numbers.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/table_layout.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void OrderRequirementEntry::describe(TypeBuilder<OrderRequirementEntry>& type) {
  type.base<EntityStaticRepresentation>();
  type.fields<&OrderRequirementEntry::separator_>();
  type.needs<&OrderRequirementEntry::itemSprite, &OrderRequirementEntry::requiredLabel_,
             &OrderRequirementEntry::ownedLabel_, &OrderRequirementEntry::checkmark_,
             &OrderRequirementEntry::labelTable_>();
}

std::int64_t OrderRequirementEntry::owned() const {
  return std::max<std::int64_t>(entityStatic->getCount(), 0);
}

void OrderRequirementEntry::RefreshCount() { ownedLabel_->setText(groupedNumber(owned())); }

void OrderRequirementEntry::Init(const EntityStatic& entity, std::int64_t count, bool fitBounds) {
  entityStatic = &entity;
  showPicture(*itemSprite, entity.IconRef);
  const bool isEnough = owned() >= count;
  if (isEnough) {
    TextLook look = ownedLabel_->look();
    look.gradient = true;
    look.gradientTop = {0.98f, 0.96f, 0.04f, 1};
    look.gradientBottom = {0.45f, 0.82f, 0, 1};
    look.effectColor = {0.004f, 0.29f, 0.02f, 1};
    ownedLabel_->setLook(look);
    ownedLabel_->setColor({});  // that of the template is for what lacks
  }
  if (!fitBounds) {
    ownedLabel_->setOverflow(Overflow::resizeFreely);
    requiredLabel_->setOverflow(Overflow::resizeFreely);
  }
  RefreshCount();
  const std::string required = groupedNumber(count);
  requiredLabel_->setText(separator_ + required);
  if (ownedLabel_->text().size() + 1 + required.size() > MAX_STRING_LINE_LENGTH) {
    // One above the other, each with the room of both.
    for (Label* label : {ownedLabel_.get(), requiredLabel_.get()}) {
      label->setFontSize(std::nearbyint(label->fontSize() * 0.75f));
      label->setPivot({0.5f, 0.5f});
      label->setSize({label->width() * 2, label->height() * 3 / 4});
    }
    if (auto* table = labelTable_->object().get<TableLayout>()) table->columns = 1;
  }
  labelTable_->reposition();
  checkmark_->setActive(isEnough);

  itemSprite->object().getOrAdd<EntityStaticRepresentation>().entityStatic = &entity;
  if (auto* icon = itemSprite->object().get<DraggableUIElement>()) {
    icon->ElementReturnedToOrigin.subscribe(
        this, [](DraggableUIElement& home) { home.object().transform().setScale(Vec3(1)); });
    icon->ElementGrabbed.subscribe(this, [this](DraggableUIElement&) { EntryGrabbed(*this); });
    icon->ElementDropped.subscribe(this, [this](DraggableUIElement&) { EntryDropped(*this); });
  }
}

void OrderRequirementEntry::CleanUp() {
  if (itemSprite) itemSprite->object().destroy();
}

}  // namespace quav
