#include "engine/tween/curve.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quav {
namespace {

using std::numbers::pi;

double bounceOut(double t) {
  // Four arcs of a ball that falls on 1, each lower than the last.
  constexpr double steep = 7.5625, part = 2.75;
  if (t < 1 / part) return steep * t * t;
  if (t < 2 / part) return t -= 1.5 / part, steep * t * t + 0.75;
  if (t < 2.5 / part) return t -= 2.25 / part, steep * t * t + 0.9375;
  return t -= 2.625 / part, steep * t * t + 0.984375;
}

// Every family is one curve that starts slowly; its other two are the same one turned round and put together.
double in(Ease family, double t) {
  switch (family) {
    case Ease::sineIn:
      return 1 - std::cos(t * pi / 2);
    case Ease::quadIn:
      return t * t;
    case Ease::cubicIn:
      return t * t * t;
    case Ease::backIn:
      return t * t * (2.70158 * t - 1.70158);
    case Ease::elasticIn:
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075) * 2 * pi / 0.3);
    case Ease::bounceIn:
      return 1 - bounceOut(1 - t);
    default:
      return t;
  }
}

double eased(Ease ease, double t) {
  if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
  if (ease == Ease::linear) return t;
  const int index = static_cast<int>(ease) - 1;
  const Ease family = static_cast<Ease>(index / 3 * 3 + 1);
  switch (index % 3) {
    case 0:
      return in(family, t);
    case 1:
      return 1 - in(family, 1 - t);
    default:
      return t < 0.5 ? in(family, 2 * t) / 2 : 1 - in(family, 2 - 2 * t) / 2;
  }
}

}  // namespace

Curve::Curve(std::vector<Key> keys) : ease_(Ease::linear), keys_(std::move(keys)) {
  if (keys_.empty()) throw FormatError("a curve needs a key");
  if (!std::ranges::is_sorted(keys_, {}, &Key::time))
    throw FormatError("the times of a curve's keys go back");
}

double Curve::at(double time) const {
  if (keys_.empty()) return eased(ease_, time);
  const auto next = std::ranges::upper_bound(keys_, time, {}, &Key::time);
  if (next == keys_.begin()) return keys_.front().value;
  if (next == keys_.end()) return keys_.back().value;
  const Key &a = next[-1], &b = *next;
  const double length = b.time - a.time, rise = b.value - a.value, t = (time - a.time) / length;
  const double bendOut = a.slopeOut ? *a.slopeOut * length - rise : 0;
  const double bendIn = b.slopeIn ? *b.slopeIn * length - rise : 0;
  return a.value + t * (rise + (1 - t) * ((1 - t) * bendOut - t * bendIn));
}

void FieldTraits<Curve>::read(Curve& curve, const Value& value, FieldContext& context) {
  if (!value.isList()) {
    Ease ease{};
    FieldTraits<Ease>::read(ease, value, context);
    curve = ease;
    return;
  }
  std::vector<Curve::Key> keys;
  for (const Value& element : value.list()) {
    const List& numbers = element.list();
    if (numbers.size() != 2 && numbers.size() != 4)
      throw FormatError("a key is a time, a value and maybe two slopes");
    Curve::Key& key =
        keys.emplace_back(Curve::Key{.time = numbers[0].number(), .value = numbers[1].number()});
    if (numbers.size() == 4) key.slopeIn = numbers[2].number(), key.slopeOut = numbers[3].number();
  }
  curve = Curve(std::move(keys));
}

Value FieldTraits<Curve>::write(const Curve& curve, FieldContext& context) {
  if (curve.keys_.empty()) return FieldTraits<Ease>::write(curve.ease_, context);
  List keys;
  for (const Curve::Key& key : curve.keys_) {
    List numbers{key.time, key.value};
    if (key.slopeIn && key.slopeOut) numbers.insert(numbers.end(), {*key.slopeIn, *key.slopeOut});
    keys.push_back(std::move(numbers));
  }
  return keys;
}

}  // namespace quav
