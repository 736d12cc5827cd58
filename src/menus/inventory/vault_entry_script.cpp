#include "menus/inventory/vault_entry_script.h"

#include "base/numbers.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/scrolling/drag_scroll.h"
#include "engine/ui/sprite_widget.h"
#include "model/catalogue/entities/entity_static.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void VaultEntryScript::describe(TypeBuilder<VaultEntryScript>& type) {
  type.base<EntityStaticRepresentation>();
  type.needs<&VaultEntryScript::itemSprite_, &VaultEntryScript::countWidget_, &VaultEntryScript::countLabel_,
             &VaultEntryScript::selection_>();
}

void VaultEntryScript::OnCreated() {
  draggable = itemSprite_->object().require<DraggableUIElement>();
  draggable->ElementGrabbed.subscribe(this, [this](auto&) { ElementGrabbed(*this); });
  draggable->ElementDropped.subscribe(this, [this](auto&) { ElementDropped(*this); });
  draggable->ElementDragged.subscribe(this, [this](auto&, Vec2) { ElementDragged(*this); });
  draggable->ElementClicked.subscribe(this, [this] { ElementSelected(*this); });
  SetDraggable(false);
  SetSelected(false);
}

void VaultEntryScript::Init(const InventoryEntity& item) { Init(item, item.count); }

void VaultEntryScript::Init(const InventoryEntity& item, std::int64_t stackSize) {
  entityStatic = item.entity.Object();
  showPicture(*itemSprite_, entityStatic->IconRef);
  countWidget_->setActive(item.count != 1);
  countLabel_->setText(groupedNumber(stackSize));
}

void VaultEntryScript::SetEmpty() {
  entityStatic = nullptr;
  itemSprite_->object().setActive(false);
  countWidget_->setActive(false);
}

void VaultEntryScript::SetScrollView(ScrollView* view) {
  object().require<DragScroll>().setView(view);
  draggable->SetScrollView(view);
}

// The tile itself is touched where its picture is not.
void VaultEntryScript::SetDraggable(bool isDraggable) {
  draggable->setEnabled(isDraggable);
  itemSprite_->object().require<Collider>().setEnabled(isDraggable);
}

void VaultEntryScript::SetSelected(bool selected) { selection_->setActive(selected); }

}  // namespace quav
