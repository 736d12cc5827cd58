#include "ui/entries/ui_entity_entry.h"

#include <utility>

#include "base/format.h"
#include "engine/physics/collider.h"
#include "engine/scene/template.h"
#include "engine/text/label.h"
#include "engine/ui/scrolling/drag_scroll.h"
#include "engine/ui/sprite_widget.h"
#include "ui/dragging/draggable_ui_element.h"
#include "ui/entries/catalogue_looks.h"

namespace quav {

void UIEntityEntry::describe(TypeBuilder<UIEntityEntry>& type) {
  type.base<Component>();
  type.fields<&UIEntityEntry::draggable, &UIEntityEntry::entryRoot_, &UIEntityEntry::itemSpriteRoot_,
              &UIEntityEntry::countRoot_, &UIEntityEntry::NameRoot_, &UIEntityEntry::timeRoot_,
              &UIEntityEntry::cancelRoot_, &UIEntityEntry::itemSprite_, &UIEntityEntry::countLabel_,
              &UIEntityEntry::NameLabel_, &UIEntityEntry::timeLabel_, &UIEntityEntry::originalColor_,
              &UIEntityEntry::warningColor_, &UIEntityEntry::countText_>();
  type.operation("OnClick", &UIEntityEntry::OnClick);
  type.operation("OnCancel", &UIEntityEntry::OnCancel);
}

void UIEntityEntry::Init(const EntityStatic* entity, VisibleArgs args) {
  entityStatic = entity;
  warningQuantity_ = -1;
  if (draggable) {
    draggable->ElementDropped.subscribe(
        this, [this](DraggableUIElement& element) { ItemDropped(entityStatic, quantity, element); });
    draggable->ElementGrabbed.subscribe(
        this, [this](DraggableUIElement& element) { ItemGrabbed(entityStatic, quantity, element); });
    draggable->ElementClicked.subscribe(this, &UIEntityEntry::OnClick);
  }
  SetVisibility(args);
}

void UIEntityEntry::SetVisibility(VisibleArgs args) {
  const std::pair<SceneObject*, bool> roots[] = {{countRoot_.get(), args.showCount},
                                                 {itemSpriteRoot_.get(), args.showSprite},
                                                 {cancelRoot_.get(), args.showCancel},
                                                 {NameRoot_.get(), args.showName},
                                                 {timeRoot_.get(), args.showTime}};
  for (const auto& [root, isShown] : roots) {
    if (root) root->setActive(isShown);
  }
}

void UIEntityEntry::Clear() {
  entityStatic = nullptr;
  SetVisibility({});
  SetQuantity(0);
  warningQuantity_ = -1;
}

void UIEntityEntry::CleanUp() {
  if (itemSprite_) itemSprite_->object().destroy();
}

void UIEntityEntry::SetQuantity(std::int64_t count) {
  quantity = count;
  if (countLabel_) countLabel_->setText(formatText(countText_, count));
  RefreshColor();
}

void UIEntityEntry::SetWarningQuantity(std::int64_t count) {
  warningQuantity_ = count;
  RefreshColor();
}

// Whoever has dimmed the entry brightens it again by as much.
void UIEntityEntry::RefreshColor() {
  if (warningQuantity_ < 0 || !countLabel_) return;
  const Color wanted = quantity > warningQuantity_ ? warningColor_ : originalColor_,
              shown = countLabel_->color();
  countLabel_->setColor(shown + wanted - std::exchange(countColor_, wanted).value_or(shown));
}

void UIEntityEntry::SetSprite(const SpriteRef& picture) {
  if (itemSprite_) showPicture(*itemSprite_, picture);
}
void UIEntityEntry::SetName(const std::string& name) {
  if (NameLabel_) NameLabel_->setText(name);
}
void UIEntityEntry::SetTime(const std::string& time) {
  if (timeLabel_) timeLabel_->setText(time);
}
void UIEntityEntry::SetScrollView(ScrollView* scrollView) {
  if (auto* scroll = object().get<DragScroll>()) scroll->setView(scrollView);
  if (draggable) draggable->SetScrollView(scrollView);
}
void UIEntityEntry::SetReparentTarget(SceneObject* target) {
  if (draggable) draggable->reparentTarget = target;
}
void UIEntityEntry::Show(bool visible) {
  if (entryRoot_) entryRoot_->setActive(visible);
}

void UIFragmentEntry::describe(TypeBuilder<UIFragmentEntry>& type) {
  type.base<UIEntityEntry>();
  type.needs<&UIFragmentEntry::switchRoot_>();
}

void UIFragmentEntry::SetVisibility(VisibleArgs args) {
  UIEntityEntry::SetVisibility(args);
  switchRoot_->setActive(!args.showCancel);
}

}  // namespace quav
