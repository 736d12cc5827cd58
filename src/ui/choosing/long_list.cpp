#include "ui/choosing/long_list.h"

#include <algorithm>
#include <cmath>

#include "engine/engine.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"
#include "engine/ui/scrolling/scroll_view.h"

namespace quav {

void LongList::describe(TypeBuilder<LongList>& type) {
  type.base<TableLayout>();
  type.fields<&LongList::rowHeight_, &LongList::row_>();
}

ScrollView* LongList::view() const { return object().getInParents<ScrollView>(); }

// --- what it shows

void LongList::show(int count, Fill fill) {
  count_ = count;
  fill_ = std::move(fill);
  // The scroll view sees how long it is by this.
  object().require<Widget>().setHeight(static_cast<int>(static_cast<float>(count) * rowHeight_));
  if (ScrollView* view = this->view()) view->resetPosition();
  refill();
}

void LongList::refill() {
  for (Row& row : rows_) row.index = -1;
  first_ = 0, last_ = -2;  // other than any range, an empty one included: that has rows to hide
  update();
}

SceneObject* LongList::row(int index) const {
  const auto found = std::ranges::find(rows_, index, &Row::index);
  return index < 0 || found == rows_.end() ? nullptr : found->object.get();
}

std::vector<SceneObject*> LongList::rows() const {
  std::vector<SceneObject*> rows;
  for (int index = first_; index <= last_; ++index) rows.push_back(row(index));
  return rows;
}

void LongList::scrollTo(int index) {
  ScrollView* view = this->view();
  if (!view) return;
  const Rect seen = view->panel().boundsIn(object());
  view->moveBy({0, seen.y + seen.height / 2 - place(index).y});
  view->restrictWithinBounds();
  update();
}

void LongList::flyIn(Vec3 from, double secondsBetween) {
  Tweens& tweens = engine().tweens();
  // Whoever scrolled in the meantime may have come too far.
  const auto landed = [this] {
    if (ScrollView* view = this->view(); view && !view->isDragging()) view->restrictWithinBounds(false);
  };
  double delay = 0;
  for (const SceneObject* row : rows()) {
    SceneObject* body = row->child("Body");
    if (!body) continue;
    tweens.killAll(*body);
    body->transform().setPosition(from);
    tweens.to(positionOf(*body), Vec3(0),
              {.duration = 0.3, .curve = Ease::quadOut, .delay = delay, .onCompleted = landed});
    delay += secondsBetween;
  }
}

// --- the rows

void LongList::OnLateFrame() {
  TableLayout::OnLateFrame();
  update();
}

LongList::Row& LongList::free() {
  const auto found = std::ranges::find(rows_, -1, &Row::index);
  if (found != rows_.end()) return *found;
  if (!row_) throw NotFoundError(object().name() + " is given no row");  // by the menu that shares this list
  return rows_.emplace_back(Row{row_->copy(scene(), &object()), -1});
}

void LongList::update() {
  const ScrollView* view = this->view();
  if (!view) return;
  const Rect seen = view->panel().boundsIn(object());
  const auto rowAt = [&](float y) { return static_cast<int>(std::floor(-y / rowHeight_)); };
  const int first = std::max(rowAt(seen.top()), 0), last = std::min(rowAt(seen.y), count_ - 1);
  if (first == first_ && last == last_) return;
  first_ = first, last_ = last;
  for (Row& row : rows_) {
    if (row.index < first || row.index > last) row.index = -1;
  }
  for (int index = first; index <= last; ++index) {
    if (row(index)) continue;
    Row& row = free();
    row.index = index;
    row.object->setActive(true);
    row.object->transform().setPosition(Vec3(place(index), 0));
    fill_(*row.object, index);
  }
  for (const Row& row : rows_) {
    if (row.index < 0) row.object->setActive(false);
  }
}

std::vector<Vec2> LongList::places(const Children& children) const {
  std::vector<Vec2> places;
  for (const SceneObject* child : children) {
    const auto found = std::ranges::find_if(rows_, [&](const Row& row) { return row.object.get() == child; });
    places.push_back(found == rows_.end() ? Vec2(0) : place(found->index));
  }
  return places;
}

}  // namespace quav
