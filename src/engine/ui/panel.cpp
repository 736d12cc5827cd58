#include "engine/ui/panel.h"

#include <algorithm>

#include "base/log.h"
#include "engine/graphics/camera.h"
#include "engine/scene/template.h"
#include "engine/ui/ui_root.h"

namespace quav {

void Panel::describe(TypeBuilder<Panel>& type) {
  type.base<Widget>();
  type.field("clips", &Panel::clips, &Panel::setClips);
  type.field("clipOffset", &Panel::clipOffset, &Panel::setClipOffset);
  type.field("clipSoftness", &Panel::clipSoftness, &Panel::setClipSoftness);
  type.fields<&Panel::sortingOrder, &Panel::sortingLayer, &Panel::clipMoved>();
  type.operation("Redraw", &Panel::redraw);
}

void Panel::setClips(bool clips) { clips_ = clips; }

void Panel::setClipOffset(Vec2 offset) {
  if (offset == clipOffset_) return;
  clipOffset_ = offset;
  clipMoved();
}

void Panel::setClipSoftness(Vec2 softness) { clipSoftness_ = softness; }

Rect Panel::rect() const {
  Rect rect = Widget::rect();
  rect.x += clipOffset_.x, rect.y += clipOffset_.y;
  return rect;
}

bool Panel::shows(Vec3 worldPoint) const {
  for (const Panel* panel = this; panel; panel = panel->panel()) {
    if (panel->clips_ &&
        !panel->rect().contains(Vec2(panel->object().transform().pointToLocal(worldPoint)))) {
      return false;
    }
  }
  return true;
}

std::optional<Rect> Panel::visibleArea() const {
  std::optional<Rect> area;
  for (const Panel* panel = this; panel; panel = panel->panel()) {
    if (!panel->clips_) continue;
    const Rect region = panel->boundsIn(object());
    area = area ? area->intersection(region) : region;
  }
  return area;
}

// --- what covers what

std::vector<Panel*> Panel::stack() {
  std::vector<Panel*> stack;
  addTo(stack);
  for (std::size_t i = 0; i < stack.size(); ++i) stack[i]->placeInStack_ = static_cast<int>(i);
  return stack;
}

void Panel::addTo(std::vector<Panel*>& stack) {
  if (familyChanged_) collect();
  stack.push_back(this);
  std::vector<Panel*> inside;
  for (const Ref<Panel>& panel : inside_) {
    if (panel) inside.push_back(panel.get());
  }
  std::ranges::stable_sort(inside, {},
                           [](const Panel* panel) { return std::pair(panel->sortingOrder, panel->depth()); });
  for (Panel* panel : inside) panel->addTo(stack);
}

Panel& Panel::topPanel() {
  Panel* top = this;
  while (Panel* above = top->panel()) top = above;
  return *top;
}

// A flat interface is sorted by distance, as if whatever lies higher stood nearer.
DrawOrder Panel::orderOfContent(int sortingOrder) const {
  constexpr int most = 400;  // that distances can still tell apart
  const float within = static_cast<float>(std::clamp(sortingOrder, -1, most)) / (most + 2);
  return {SortingLayer::ui, 0, {0, 0, static_cast<float>(placeInStack_) + within}};
}

// --- drawing

void Panel::redraw() {
  for (const Shown& one : shown_) {
    if (one.widget) one.widget->changed_ = true;
  }
  contentChanged_ = true;
}

void Panel::collect() {
  familyChanged_ = false;
  contentChanged_ = true;
  shown_.clear();
  inside_.clear();
  collect(object(), -1);
}

void Panel::collect(SceneObject& object, int above) {
  int inherited = above;
  for (const auto& component : object.components()) {
    auto* widget = dynamic_cast<Widget*>(component.get());
    if (!widget || widget == this) continue;
    widget->shownBy_ = this;
    if (inherited == above) inherited = static_cast<int>(shown_.size());
    shown_.push_back({widget, above});
  }
  if (&object == &this->object()) inherited = -1;
  for (SceneObject* child : object.children()) {
    if (!child->isActive()) continue;
    if (Panel* inner = child->get<Panel>()) {
      inner->shownBy_ = this;
      inside_.push_back(inner);
    } else {
      collect(*child, inherited);
    }
  }
}

void Panel::OnLateFrame() {
  if (familyChanged_) collect();
  if (anchors().update == AnchorUpdate::everyFrame) updateAnchors();
  for (std::size_t i = 0; i < shown_.size(); ++i) {
    Widget* widget = shown_[i].widget.get();
    if (widget && widget->isActive() && widget->anchors_.update == AnchorUpdate::everyFrame)
      widget->updateAnchors();
  }
}

bool Panel::anythingMoved() {
  bool moved = false;
  for (Shown& one : shown_) {
    if (!one.widget) continue;
    const unsigned version = one.widget->object().transform().version();
    moved |= std::exchange(one.placeVersion, version) != version;
  }
  return moved;
}

void Panel::OnDraw(RenderQueue& queue) {
  if (panel()) return;  // it is drawn with the one above
  const bool isFlat = object().get<UiRoot>();
  if (isFlat && queue.camera().only != Ref(object())) return;
  for (Panel* panel : stack()) {
    if (!panel->isActive() || !queue.camera().sees(panel->object())) continue;
    panel->add(queue, isFlat ? panel->orderOfContent(-1)
                             : DrawOrder{sortingLayer, sortingOrder, object().transform().worldPosition()});
  }
}

void Panel::add(RenderQueue& queue, const DrawOrder& order) {
  const float alpha = shownAlpha();
  const auto area = visibleArea();
  const bool moved = anythingMoved();
  if (moved || contentChanged_ || alpha != builtAlpha_ || area != builtArea_) {
    builtAlpha_ = alpha;
    builtArea_ = area;
    build(area);
  }
  if (area) clip_ = {glm::inverse(object().transform().toWorld()), *area, clipSoftness_};

  for (const Batch& batch : batches_) {
    const Look look{
        .material = batch.paint.material.get(),
        .texture = batch.paint.texture.get(),
        .clip = clip(),
        .secondaryTextures = batch.paint.sprite ? &batch.paint.sprite->secondaryTextures : nullptr};
    std::ranges::copy(batch.vertices, queue.addQuads(batch.vertices.size() / 4, look, order).begin());
    if (look.clip) continue;
    for (const auto& cover : batch.covers) queue.addCover(cover);
  }
}

void Panel::build(const std::optional<Rect>& visible) {
  contentChanged_ = false;
  batches_.clear();
  std::vector<const Shown*> drawn;
  for (Shown& one : shown_) {
    const Widget* widget = one.widget.get();
    if (!widget) continue;
    one.alpha = widget->alpha() * (one.above < 0 ? builtAlpha_ : shown_[one.above].alpha);
    if (widget->isActive() && one.alpha > 0) drawn.push_back(&one);
  }
  std::ranges::stable_sort(drawn, {}, [](const Shown* one) { return one->widget->depth(); });

  const Mat4 toPanel = glm::inverse(object().transform().toWorld());
  for (const Shown* one : drawn) {
    Widget& widget = *one->widget;
    if (widget.changed_) refill(widget);
    const Mat4& toWorld = widget.object().transform().toWorld();
    if (visible) {
      Extent extent;
      extent.include(widget.filled_, toPanel * toWorld);
      const Rect seen = extent.rect().intersection(*visible);
      if (seen.width <= 0 || seen.height <= 0) continue;
    }
    // The widget's own colours have its alpha already.
    const float inherited = one->above < 0 ? builtAlpha_ : shown_[one->above].alpha;
    for (const Quads::Run& run : widget.quads_.runs()) {
      if (batches_.empty() || batches_.back().paint != run.paint) batches_.push_back({run.paint, {}});
      std::vector<Vertex>& vertices = batches_.back().vertices;
      for (const Rect& cover : run.covers) {
        if (inherited < 1) break;
        const auto corner = [&](float x, float y) { return Vec3(toWorld * Vec4(x, y, 0, 1)); };
        batches_.back().covers.push_back({corner(cover.x, cover.y), corner(cover.right(), cover.y),
                                          corner(cover.right(), cover.top()), corner(cover.x, cover.top())});
      }
      for (const Quads::Quad& quad : run.quads) {
        for (const Quads::Corner& corner : quad) {
          Color color = corner.color;
          color.a *= inherited;
          vertices.push_back({Vec3(toWorld * Vec4(corner.position, 0, 1)), corner.uv, toColor32(color)});
        }
      }
    }
  }
}

void Panel::refill(Widget& widget) {
  widget.changed_ = false;
  widget.quads_.clear();
  try {
    widget.fill(widget.quads_);
  } catch (...) {
    Log::currentException("filling " + widget.object().name() + " failed");
  }
  widget.filled_ = widget.quads_.bounds();
}

}  // namespace quav
