#include "menus/missions/drop_menu_script.h"

#include <algorithm>

#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/layout/layout.h"
#include "island/entities/ui_game_entity.h"
#include "localization/vyk_localization.h"
#include "model/catalogue/entities/entity_static.h"
#include "model/player/entities/inventory_entity.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/dragging/drop_targets.h"
#include "ui/entries/catalogue_looks.h"
#include "ui/entries/ui_entity_entry.h"

namespace quav {

void DropMenuScript::describe(TypeBuilder<DropMenuScript>& type) {
  type.base<MenuStructureScript>();
  type.needs<&DropMenuScript::grid_, &DropMenuScript::reparentTarget_, &DropMenuScript::dropZone_,
             &DropMenuScript::hint_, &DropMenuScript::entryTemplate_>();
  type.fields<&DropMenuScript::nothingHint_>();
}

void DropMenuScript::Init() {
  ScaleToScreen();
  dropZone_->Init(*target, Vec2(0), false);
  Populate();
  grid_->reposition();
  const bool isEmpty = !grid_->object().getInChildren<DraggableUIElement>();
  if (isEmpty && !nothingHint_.empty()) hint_->setText(Localize_Get(nothingHint_));
  MenuStructureScript::Init();
}

std::int32_t DropMenuScript::structureId() const { return target->require<UIGameEntity>().InstanceId(); }

SceneObject& DropMenuScript::addEntry(Layout& list) { return entryTemplate_->copy(scene(), &list.object()); }

UIEntityEntry& DropMenuScript::addItem(Layout& list, const InventoryEntity& item, const std::string& name,
                                       std::int32_t id) {
  auto& entry = addEntry(list).require<UIEntityEntry>();
  entry.object().setName(item.entity->entityName);
  entry.Init(item.entity, {.showCount = true, .showSprite = true, .showName = true});
  entry.SetSprite(item.entity->IconRef);
  entry.SetName(name);
  entry.SetQuantity(item.count);
  letDrag(entry.object(), *entry.draggable, id);
  return entry;
}

void DropMenuScript::letDrag(SceneObject& entry, DraggableUIElement& picture, std::int32_t id) {
  picture.reparentTarget = reparentTarget_;
  picture.ElementGrabbed.subscribe(this, &DropMenuScript::grabbed);
  const Choice choice{entry, picture, id};
  picture.ElementDropped.subscribe(this, [this, choice](DraggableUIElement&) { dropped(choice); });
  picture.ElementClicked.subscribe(this, [this, choice] { tapped(choice); });
}

std::vector<std::int32_t> DropMenuScript::chosen() const {
  std::vector<std::int32_t> ids;
  for (const Choice& choice : choices_) ids.push_back(choice.id);
  return ids;
}

void DropMenuScript::grabbed(DraggableUIElement& picture) {
  dropZone_->setColliderEnabled(true);  // which would otherwise keep fingers off the island
  takeOut(picture);
}

void DropMenuScript::dropped(const Choice& choice) {
  DraggableUIElement& picture = *choice.picture;
  if (picture.isLifted()) place(choice, picture.IsOver(dropZone_->object()));  // otherwise the list scrolled
}

// Who taps wants the same as who drags.
void DropMenuScript::tapped(const Choice& choice) {
  if (choice.picture->isLifted()) return;
  choice.picture->Take();
  place(choice, true);
}

void DropMenuScript::place(const Choice& choice, bool isOver) {
  DraggableUIElement& picture = *choice.picture;
  SceneObject* slot = isOver ? makeRoom() : nullptr;
  dropZone_->setColliderEnabled(false);
  if (!slot) return picture.ReturnToOrigin(true);
  picture.SettleIn(*slot);
  setDimmed(*choice.entry, true);
  choices_.push_back(choice);
  choiceChanged();
}

SceneObject* DropMenuScript::makeRoom() {
  const auto isFree = [](const Ref<SceneObject>& slot) {
    return slot && !slot->getInChildren<DraggableUIElement>();
  };
  if (dropPoints.size() == 1 && !choices_.empty()) {
    DraggableUIElement& old = *choices_.front().picture;
    takeOut(old);
    old.ReturnToOrigin(true);
  }
  const auto free = std::ranges::find_if(dropPoints, isFree);
  return free == dropPoints.end() ? nullptr : free->get();
}

void DropMenuScript::takeOut(const DraggableUIElement& picture) {
  const auto choice =
      std::ranges::find(choices_, &picture, [](const Choice& one) { return one.picture.get(); });
  if (choice == choices_.end()) return;
  setDimmed(*choice->entry, false);
  choices_.erase(choice);
  choiceChanged();
}

}  // namespace quav
