#include "engine/play/actor.h"

#include <fmt/format.h>

#include "engine/engine.h"
#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"

namespace quav {
namespace {

using Kind = InputEvent::Kind;

bool fits(std::string_view text, std::string_view pattern) {
  const std::size_t star = pattern.find('*');
  if (star == std::string_view::npos) return text == pattern;
  if (!text.starts_with(pattern.substr(0, star))) return false;
  text.remove_prefix(star);
  pattern.remove_prefix(star + 1);
  for (;; text.remove_prefix(1)) {
    if (fits(text, pattern)) return true;
    if (text.empty()) return false;
  }
}

}  // namespace

// --- waiting

Routine<void> Actor::pass(double seconds) {
  for (double left = seconds; left > 1e-6; left -= engine_.unscaledDelta()) co_await endOfFrame();
}

Routine<void> Actor::until(std::function<void()> check, double patience) {
  for (double left = patience;; left -= engine_.unscaledDelta()) {
    onlooker_.isBrief = left > 0;
    try {
      check();
      onlooker_.isBrief = false;
      co_return;
    } catch (const Error&) {
      onlooker_.isBrief = false;
      if (left <= 0) throw;
    }
    co_await endOfFrame();
  }
}

// --- fingers

void Actor::finger(Kind kind, Vec2 position, int number) {
  engine_.input().happen({.kind = kind, .position = position, .finger = number});
}

Vec2 Actor::aimAt(const Place& place) const {
  if (place.point) return *place.point;
  if (place.name.empty()) return Vec2(engine_.graphics().size()) * 0.5f;
  return onlooker_.look(onlooker_.theOne(place.name)).area.center();
}

// Where the thing is once nothing covers it and it stands still, unless it never does.
Routine<Vec2> Actor::reach(Place place) {
  if (place.name.empty()) co_return aimAt(place);
  Vec2 aim(0);
  co_await until([&] { aim = onlooker_.requireTouched(place.name); });
  for (double left = usualPatience; left > 0; left -= engine_.unscaledDelta()) {
    co_await endOfFrame();
    const Vec2 before = aim;
    co_await until([&] { aim = onlooker_.requireTouched(place.name); });
    if (glm::distance(before, aim) <= 1) break;
  }
  co_return aim;
}

Routine<void> Actor::hold(Place place, double duration) {
  const Vec2 at = co_await reach(std::move(place));
  finger(Kind::press, at);
  co_await endOfFrame();
  co_await pass(duration);
  finger(Kind::release, at);
  co_await endOfFrame();
}

// The end may move meanwhile.
Routine<void> Actor::slide(Vec2 from, std::function<Vec2()> to, double duration) {
  finger(Kind::press, from);
  co_await endOfFrame();
  for (double passed = 0; passed < duration;) {
    passed += engine_.unscaledDelta();
    finger(Kind::move, glm::mix(from, to(), static_cast<float>(std::min(passed / duration, 1.0))));
    co_await endOfFrame();
  }
  const Vec2 end = to();
  finger(Kind::move, end);
  co_await endOfFrame();
  finger(Kind::release, end);
  co_await endOfFrame();
}

Routine<void> Actor::drag(Place from, Place to, double duration) {
  co_await until([&] { aimAt(to); });  // before anything is touched
  const Vec2 start = co_await reach(std::move(from));
  co_await slide(start, [this, to] { return aimAt(to); }, duration);
}

Routine<void> Actor::dragBy(Place from, Vec2 way, double duration) {
  const Vec2 start = co_await reach(std::move(from));
  co_await slide(start, [end = start + way] { return end; }, duration);
}

Routine<void> Actor::pinch(Place place, float factor, double duration) {
  const Vec2 middle = co_await reach(std::move(place)), size(engine_.graphics().size());
  const float widest = std::min(size.x, size.y) / 4;
  const float from = factor > 1 ? widest / factor : widest, to = from * factor;
  const auto both = [&](Kind kind, float reach) {
    finger(kind, middle - Vec2(reach, 0), 0);
    finger(kind, middle + Vec2(reach, 0), 1);
  };
  both(Kind::press, from);
  co_await endOfFrame();
  for (double passed = 0; passed < duration;) {
    passed += engine_.unscaledDelta();
    both(Kind::move, glm::mix(from, to, static_cast<float>(std::min(passed / duration, 1.0))));
    co_await endOfFrame();
  }
  both(Kind::release, to);
  co_await endOfFrame();
}

Routine<void> Actor::wheel(Place place, float notches) {
  const Vec2 at = co_await reach(std::move(place));
  engine_.input().happen({.kind = Kind::move, .position = at});
  engine_.input().happen({.kind = Kind::wheel, .wheel = notches});
  co_await endOfFrame();
}

Routine<void> Actor::type(InputEvent event) {
  engine_.input().happen(std::move(event));
  co_await endOfFrame();
}

// --- eyes

Routine<void> Actor::awaitSeen(std::string name, double patience) {
  co_await until([&] { onlooker_.seen(name); }, patience);
}

Routine<void> Actor::awaitGone(std::string name, double patience) {
  co_await until(
      [&] {
        for (const SceneObject* object : onlooker_.find(name)) {
          if (onlooker_.look(*object).hidden.empty()) throw Error(pathOf(*object) + " is still seen");
        }
      },
      patience);
}

Routine<void> Actor::awaitText(std::string name, std::string text) {
  co_await until([&] {
    const std::string shown = onlooker_.textOf(onlooker_.theOne(name));
    if (!fits(shown, text)) throw Error(fmt::format("it shows \"{}\"", shown));
  });
}

Routine<void> Actor::awaitCount(std::string name, int count) {
  co_await until([&] {
    const auto found = std::ssize(onlooker_.find(name));
    if (found != count) throw Error(fmt::format("there are {}", found));
  });
}

Routine<void> Actor::awaitUsable(std::string name, bool usable) {
  co_await until([&] {
    const auto* button = onlooker_.theOne(name).getInChildren<Button>();
    if (!button) throw Error("it is no button");
    if (button->isUsable() != usable) throw Error(usable ? "it is disabled" : "it is enabled");
  });
}

}  // namespace quav
