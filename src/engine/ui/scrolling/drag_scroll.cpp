#include "engine/ui/scrolling/drag_scroll.h"

#include "engine/scene/template.h"
#include "engine/ui/scrolling/scroll_view.h"

namespace quav {

void DragScroll::describe(TypeBuilder<DragScroll>& type) {
  type.base<Component>();
  type.fields<&DragScroll::view_>();
}

ScrollView* DragScroll::view() const { return view_ ? view_.get() : object().getInParents<ScrollView>(); }

void DragScroll::setView(ScrollView* view) {
  letGo();
  view_ = view;
}

void DragScroll::letGo() {
  if (const Ref<ScrollView> held = std::exchange(held_, nullptr)) held->press(false);
}

void DragScroll::OnPressed(const PointerEvent&) {
  held_ = view();
  if (held_) held_->press(true);
}
void DragScroll::OnDragged(const PointerEvent& event) {
  if (held_) held_->drag(event.deltaOn(held_->object()));
}
void DragScroll::OnReleased(const PointerEvent&) { letGo(); }
void DragScroll::OnDeactivated() { letGo(); }

void DragScroll::OnScrolled(const PointerEvent&, float notches) {
  if (ScrollView* view = this->view()) view->scroll(notches);
}

}  // namespace quav
