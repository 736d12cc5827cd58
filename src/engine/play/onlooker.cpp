#include "engine/play/onlooker.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>
#include <optional>

#include "base/numbers.h"
#include "base/text.h"
#include "engine/engine.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderers/renderer.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/text/markup.h"
#include "engine/ui/panel.h"
#include "engine/ui/pointer.h"

namespace quav {
namespace {

// --- names

std::string shown(const Label& label) {
  return label.style().markup ? stripMarkup(label.text()) : label.text();
}

// One name of a path, with what stands in its brackets.
struct Step {
  explicit Step(std::string_view text) : name(text) {
    const std::size_t bracket = text.find('[');
    if (bracket == std::string_view::npos || !text.ends_with(']')) return;
    name = text.substr(0, bracket);
    choice = text.substr(bracket + 1, text.size() - bracket - 2);
  }

  std::vector<SceneObject*> choose(std::vector<SceneObject*> from) const {
    if (choice.empty()) return from;
    if (const auto number = readNumber<int>(choice, NumberStyle::integer)) {
      if (*number < 1 || *number > std::ssize(from)) return {};
      return {from[static_cast<std::size_t>(*number - 1)]};
    }
    std::erase_if(from, [&](const SceneObject* object) {
      return std::ranges::none_of(object->allInChildren<Label>(),
                                  [&](const Label* label) { return shown(*label) == choice; });
    });
    return from;
  }

  std::string_view name, choice;
};

// Those of that name below which none of them stands, depth first.
void collect(std::span<SceneObject* const> among, std::string_view name, Inactive inactive,
             std::vector<SceneObject*>& found) {
  for (SceneObject* object : among) {
    if (inactive == Inactive::skip && !object->isActive()) continue;
    if (object->name() == name) {
      found.push_back(object);
    } else {
      collect(object->children(), name, inactive, found);
    }
  }
}

// How many letters have to change to make one of the other.
int distance(std::string_view a, std::string_view b) {
  std::vector<int> row(b.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (std::size_t i = 0; i < a.size(); ++i) {
    int diagonal = std::exchange(row[0], static_cast<int>(i) + 1);
    for (std::size_t j = 0; j < b.size(); ++j) {
      const int changed = diagonal + (a[i] != b[j]);
      diagonal = row[j + 1];
      row[j + 1] = std::min({changed, diagonal + 1, row[j] + 1});
    }
  }
  return row.back();
}

// --- places

Rect around(const Camera& camera, std::span<const Vec3> points) {
  Vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (const Vec3& point : points) {
    const Vec3 pixel = camera.worldToScreen(point);
    if (pixel.z < 0) return {};
    low = glm::min(low, Vec2(pixel)), high = glm::max(high, Vec2(pixel));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect around(const Camera& camera, const Bounds& box) {
  std::array<Vec3, 8> corners;
  for (int i = 0; i < 8; ++i) {
    corners[static_cast<std::size_t>(i)] = {(i & 1 ? box.max : box.min).x, (i & 2 ? box.max : box.min).y,
                                            (i & 4 ? box.max : box.min).z};
  }
  return around(camera, corners);
}

Rect merged(const Rect& a, const Rect& b) {
  const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.right(), b.right()) - x, std::max(a.top(), b.top()) - y};
}

bool isEmpty(const Rect& area) { return !(area.width > 0 && area.height > 0); }

bool isUnclippedPanel(const Widget* widget) {
  const auto* panel = dynamic_cast<const Panel*>(widget);
  return panel && !panel->clips();
}

Onlooker::Sight look(const Camera& camera, const Widget& widget) {
  if (!widget.panel() && !dynamic_cast<const Panel*>(&widget)) return {{}, "stands on no panel"};
  if (widget.shownAlpha() <= 0) return {{}, "is transparent"};
  Rect area = around(camera, widget.worldCorners());
  if (isEmpty(area)) return {{}, "has no size"};
  for (const Panel* panel = widget.panel(); panel; panel = panel->panel()) {
    if (!panel->clips()) continue;
    area = area.intersection(around(camera, panel->worldCorners()));
    if (isEmpty(area)) return {{}, fmt::format("lies outside of what {} shows", pathOf(panel->object()))};
  }
  return {area, {}};
}

// The bounds of what is drawn or can be touched; its own before those of children.
std::optional<Rect> areaInWorld(const Camera& camera, const SceneObject& object) {
  std::optional<Rect> area;
  const auto include = [&](const Bounds& bounds) {
    if (bounds.min == bounds.max) return;
    const Rect one = around(camera, bounds);
    area = area ? merged(*area, one) : one;
  };
  if (const auto* own = object.get<Collider>()) include(own->worldBounds());
  if (const auto* own = object.get<Renderer>(); own && !area) include(own->bounds());
  if (area) return area;
  for (const Renderer* renderer : object.allInChildren<Renderer>()) include(renderer->bounds());
  return area;
}

bool isWidget(const SceneObject& object) { return object.getInParents<Widget>() != nullptr; }

}  // namespace

std::string pathOf(const SceneObject& object) {
  return object.parent() ? pathOf(*object.parent()) + '/' + object.name() : object.name();
}

std::vector<SceneObject*> Onlooker::find(std::string_view name, Inactive inactive) const {
  std::vector<SceneObject*> found;
  for (bool isFirst = true; isFirst || !name.empty(); isFirst = false) {
    const std::string_view text = name.substr(0, name.find('/'));
    name.remove_prefix(std::min(text.size() + 1, name.size()));
    const Step step(text);
    std::vector<SceneObject*> next;
    if (isFirst) collect(engine_.scene().roots(), step.name, inactive, next);
    for (const SceneObject* above : found) collect(above->children(), step.name, inactive, next);
    found = step.choose(std::move(next));
  }
  return found;
}

Onlooker::Sight Onlooker::look(const SceneObject& object) const {
  if (!object.isActive()) {
    const SceneObject* off = &object;
    while (off->activeSelf() && off->parent()) off = off->parent();
    return {{}, off == &object ? "is switched off" : pathOf(*off) + " is switched off"};
  }
  const Camera* camera = Camera::showing(object);
  if (!camera) return {{}, "no camera shows it"};

  // What hangs over a thing in the world, such as its progress bar, is not the thing.
  const bool isInWorld = !isWidget(object) && !object.allInChildren<Renderer>().empty();
  std::vector<Widget*> widgets = isInWorld ? std::vector<Widget*>() : object.allInChildren<Widget>();
  if (Widget* own = object.get<Widget>(); own && !isUnclippedPanel(own)) widgets = {own};
  std::erase_if(widgets, isUnclippedPanel);
  Sight sight{{}, "shows nothing"};
  for (const Widget* widget : widgets) {
    const Sight one = quav::look(*camera, *widget);
    if (!one.hidden.empty()) {
      if (!sight.hidden.empty()) sight = one;
    } else {
      sight = {sight.hidden.empty() ? merged(sight.area, one.area) : one.area, {}};
    }
  }
  if (widgets.empty()) {
    if (const auto area = areaInWorld(*camera, object)) sight = {*area, {}};
  }
  if (!sight.hidden.empty()) return sight;
  sight.area = sight.area.intersection(camera->pixelRect());
  if (isEmpty(sight.area)) sight.hidden = "lies outside of the screen";
  return sight;
}

std::vector<SceneObject*> Onlooker::seen(std::string_view name) const {
  auto found = find(name);
  if (found.empty()) found = find(name, Inactive::include);
  if (found.empty()) throw NotFoundError(nearestNames(name));
  const Sight first = look(*found.front());
  std::erase_if(found, [&](const SceneObject* object) { return !look(*object).hidden.empty(); });
  if (found.empty()) throw NotFoundError("it is there but " + first.hidden);
  return found;
}

SceneObject& Onlooker::theOne(std::string_view name) const {
  const auto found = seen(name);
  if (found.size() == 1) return *found.front();
  std::string all;
  for (std::size_t i = 0; i < std::min<std::size_t>(found.size(), 5); ++i) {
    all += fmt::format("\n  {}  {}", pathOf(*found[i]), textOf(*found[i]));
  }
  throw NotFoundError(fmt::format("there are {} of them; say more of the path, or which as in \"{}[2]\":{}",
                                  found.size(), name, all));
}

Vec2 Onlooker::requireTouched(std::string_view name) const {
  const SceneObject& object = theOne(name);
  const Vec2 middle = look(object).area.center();
  const SceneObject* touched = engine_.pointer().objectAt(middle);
  const bool listens = object.getInChildren<PointerListener>() != nullptr;
  if (!touched) {
    // What is no widget may be picked in ways of its own.
    if (isWidget(object) || listens) throw NotFoundError("it takes no touches now");
  } else if (!touched->isBelow(object)) {
    // A label of a button stands for the button, a thing in the world for the place where it stands.
    const bool standsFor = object.isBelow(*touched) || (!isWidget(object) && !isWidget(*touched));
    if (listens || !standsFor) throw NotFoundError(pathOf(*touched) + " is touched in its place");
  }
  return middle;
}

std::string Onlooker::nearestNames(std::string_view name) const {
  if (isBrief) return "it is not there";
  // Of a path, the first part that is not there.
  std::string_view above, missing;
  for (std::size_t end = 0; end != std::string_view::npos;) {
    end = name.find('/', above.empty() ? 0 : above.size() + 1);
    const std::string_view part = name.substr(0, end);
    missing = part.substr(above.empty() ? 0 : above.size() + 1);
    if (find(part, Inactive::include).empty()) break;
    above = part;
  }
  std::vector<std::string_view> names;
  const auto gather = [&](const auto& self, const SceneObject& object) -> void {
    names.push_back(object.name());
    for (const SceneObject* child : object.children()) self(self, *child);
  };
  if (above.empty()) {
    for (const SceneObject* root : engine_.scene().roots()) gather(gather, *root);
  } else {
    for (const SceneObject* object : find(above, Inactive::include)) {
      for (const SceneObject* child : object->children()) gather(gather, *child);
    }
  }
  std::ranges::sort(names);
  const auto repeated = std::ranges::unique(names);
  names.erase(repeated.begin(), repeated.end());
  const std::string plain = toLower(Step(missing).name);
  std::ranges::stable_sort(names, {}, [&](std::string_view one) { return distance(toLower(one), plain); });

  std::string text = fmt::format("there is no \"{}\"", missing);
  if (!above.empty()) text += fmt::format(" in \"{}\"", above);
  for (std::size_t i = 0; i < std::min<std::size_t>(names.size(), 6); ++i) {
    text += fmt::format("{}\"{}\"", i == 0 ? ", but " : ", ", names[i]);
  }
  return text;
}

std::string Onlooker::nameOf(const SceneObject& object) const {
  const auto found = find(object.name());
  if (found.size() == 1) return object.name();
  for (const SceneObject* above = object.parent(); above; above = above->parent()) {
    std::string name = above->name() + '/' + object.name();
    if (find(name).size() == 1) return name;
  }
  return fmt::format("{}[{}]", object.name(), std::ranges::find(found, &object) - found.begin() + 1);
}

std::string Onlooker::touchable() const {
  std::string all;
  const SceneObject* last = nullptr;  // one object may listen twice
  for (const PointerListener* listener : engine_.scene().all<PointerListener>()) {
    const SceneObject& object = dynamic_cast<const Component&>(*listener).object();
    const Sight sight = look(object);
    const SceneObject* touched = engine_.pointer().objectAt(sight.area.center());
    if (&object == std::exchange(last, &object) || !sight.hidden.empty() || !touched ||
        !touched->isBelow(object))
      continue;
    const std::string text = textOf(object);
    all += fmt::format("\"{}\"{}{}\n", nameOf(object), text.empty() ? "" : "  ", text);
  }
  return all;
}

std::string Onlooker::textOf(const SceneObject& object) const {
  std::string all;
  for (const Label* label : object.allInChildren<Label>()) {
    if (label->isVisible() && !label->text().empty()) all += (all.empty() ? "" : " ") + shown(*label);
  }
  return all;
}

}  // namespace quav
