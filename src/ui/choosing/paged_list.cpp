#include "ui/choosing/paged_list.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/template.h"
#include "engine/tween/attached_tween.h"
#include "engine/ui/layout/layout.h"
#include "engine/ui/scrolling/centre_on_child.h"
#include "engine/ui/scrolling/scroll_view.h"
#include "engine/ui/widget.h"

namespace quav {

void PageIconScript::SetSelected(bool selected) {
  object().require<Widget>().setAlpha(selected ? SELECTED_OPACITY : DESELECTED_OPACTITY);
  if (!selected) return;
  object().require<TweenScale>().playFromStart();
}

void PagedList::describe(TypeBuilder<PagedList>& type) {
  type.base<Component>();
  type.needs<&PagedList::pages_, &PagedList::dots_, &PagedList::dot_>();
}

void PagedList::OnStarted() {
  pages_->object().require<CentreOnChild>().childCentred.subscribe(this,
                                                                   [this](SceneObject* page) { tell(page); });
}

SceneObject& PagedList::add(const Template& page) {
  SceneObject& added = page.copy(scene(), &pages_->object());
  SceneObject& dot = dot_->copy(scene(), &dots_->object());
  dot.setName(fmt::format("{}_{}", dot.name(), dots_->object().children().size() - 1));
  pages_->reposition();
  dots_->reposition();
  tell(pages_->object().children().front());
  dots_->object().setActive(pages_->object().children().size() > 1);
  return added;
}

void PagedList::clear() {
  pages_->clear();
  dots_->clear();
  pages_->object().getInParents<ScrollView>()->resetPosition();
}

void PagedList::tell(const SceneObject* centred) {
  const auto pages = pages_->object().children(), dots = dots_->object().children();
  for (std::size_t i = 0; i < std::min(pages.size(), dots.size()); ++i)
    dots[i]->require<PageIconScript>().SetSelected(pages[i] == centred);
}

}  // namespace quav
