#include "engine/animator/animator.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/animator/animators.h"
#include "engine/assets/assets.h"
#include "engine/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "engine/tween/tweens.h"

namespace quav {
namespace {

// Numbers, alone or in a list; anything else jumps from key to key.
bool canMove(const Value& value) { return value.isNumber() || value.isList(); }

// `like` tells whether the field takes whole numbers.
Value interpolate(const Value& from, const Value& to, double factor, const Value& like) {
  if (to.isList()) {
    List mixed;
    for (std::size_t i = 0; i < to.list().size(); ++i) {
      mixed.push_back(interpolate(from.list().at(i), to.list()[i], factor, like.list().at(i)));
    }
    return mixed;
  }
  const double number = quav::interpolate(from.number(), to.number(), factor);
  const bool whole = like.kind() == Value::Kind::int32 || like.kind() == Value::Kind::int64;
  return whole ? Value(truncateTo<std::int64_t>(std::round(number))) : Value(number);
}

}  // namespace

void Animator::describe(TypeBuilder<Animator>& type) {
  type.base<Component>();
  type.field("controller", &Animator::controller, &Animator::setController);
  type.fields<&Animator::onStateEnded, &Animator::onStateLeft>();
  type.operation("SetTrigger", &Animator::setTrigger);
  type.operation("Play", &Animator::play);
  type.operation("Stop", &Animator::stop);
}

void Animator::OnActivated() { engine().animators().active_.add(*this); }
void Animator::OnDeactivated() { engine().animators().active_.remove(*this); }

void Animator::setController(std::shared_ptr<AnimatorController> controller) {
  controller_ = std::move(controller);
  parameters_.clear();
  if (controller_) {
    for (const auto& parameter : controller_->parameters()) parameters_.push_back(parameter.value);
  }
  stopped_ = false;
  enter(0, 0);
}

// --- parameters

std::optional<std::size_t> Animator::find(const std::string& name) const {
  const auto parameter = controller_ ? controller_->findParameter(name) : std::nullopt;
  if (!parameter) report(fmt::format("there is no parameter {}", name));
  return parameter;
}

void Animator::set(const std::string& name, double value) {
  if (const auto parameter = find(name)) parameters_[*parameter] = value;
}

double Animator::number(const std::string& name) const {
  const auto parameter = find(name);
  return parameter ? parameters_[*parameter] : 0;
}
int Animator::integer(const std::string& name) const { return truncateTo<int>(number(name)); }

// --- states

void Animator::play(const std::string& name) {
  const auto state = controller_ ? controller_->findState(name) : std::nullopt;
  if (!state) return report(fmt::format("there is no state {}", name));
  const std::string left = stateName();
  stopped_ = false;
  enter(*state, 0);
  onStateLeft(left);
}

const std::string& Animator::stateName() const {
  static const std::string none;
  return controller_ ? controller_->states()[state_].name : none;
}

double Animator::normalizedTime() const {
  const double duration = controller_ ? controller_->states()[state_].duration : 0;
  return duration > 0 ? rounds_ + time_ / duration : fresh_ ? 0 : 1;
}

void Animator::enter(std::size_t state, double blend) {
  ++visit_;
  state_ = state;
  fresh_ = true;
  time_ = rounds_ = blended_ = 0;
  blend_ = blend;
  nextCall_ = 0;
  ended_ = false;
  bindings_.clear();
}

// --- a step

void Animator::step() {
  const auto kept = controller_;  // what is called here may set another one
  const auto runs = [this] { return controller_ && !stopped_ && liveness().alive(); };
  if (runs() && !fresh_) advance();
  if (runs()) follow();
  if (!runs() || !fresh_) return;
  bind();
  fresh_ = false;
  show();
}

void Animator::advance() {
  const State& state = controller_->states()[state_];
  const long visit = visit_;
  time_ += engine().delta() * state.speed;
  blended_ += engine().delta();
  if (state.loop && state.duration > 0 && time_ >= state.duration) {
    if (!callUntil(state.duration)) return;
    rounds_ += std::floor(time_ / state.duration);
    time_ = std::fmod(time_, state.duration);
    nextCall_ = 0;
  }
  time_ = std::min(time_, state.duration);
  show();
  if (visit != visit_ || !callUntil(time_) || state.loop || ended_ || time_ < state.duration) return;
  ended_ = true;
  onStateEnded(state.name);
}

// False when one of the calls has ended this visit to the state.
bool Animator::callUntil(double time) {
  const auto& calls = controller_->states()[state_].calls;
  const long visit = visit_;
  while (nextCall_ < calls.size() && calls[nextCall_].time <= time) {
    const auto& call = calls[nextCall_++];
    if (object().send(call.operation, call.argument) == 0) {
      report(fmt::format("{}: there is no operation {}", stateName(), call.operation));
    }
    if (visit != visit_) return false;
  }
  return true;
}

void Animator::follow() {
  const auto& next = controller_->states()[state_].next;
  const auto holds = [this](const Transition& transition) { return this->holds(transition); };
  const auto isTrigger = [this](const auto& condition) {
    return controller_->parameters()[condition.parameter].isTrigger;
  };
  // A state that is kept up by a value must not begin again in every step; a trigger does start it over.
  auto found = std::ranges::find_if(controller_->always(), [&](const Transition& transition) {
    return holds(transition) && (transition.to != state_ || std::ranges::any_of(transition.when, isTrigger));
  });
  if (found == controller_->always().end()) {
    found = std::ranges::find_if(next, holds);
    if (found == next.end()) return;
  }
  for (const auto& condition : found->when) {
    if (isTrigger(condition)) parameters_[condition.parameter] = 0;
  }
  const std::string left = stateName();
  enter(found->to, found->blend);
  onStateLeft(left);
}

bool Animator::holds(const Transition& transition) const {
  if (normalizedTime() < transition.after) return false;
  return std::ranges::all_of(transition.when, [this](const auto& condition) {
    using Test = AnimatorController::Condition::Test;
    const double value = parameters_[condition.parameter];
    switch (condition.test) {
      case Test::equal:
        return value == condition.value;
      case Test::unequal:
        return value != condition.value;
      case Test::above:
        return value > condition.value;
      case Test::below:
        return value < condition.value;
    }
    return false;
  });
}

// --- tracks

Animator::Binding Animator::resolve(const AnimatorController::Track& track) const {
  SceneObject* target = track.path.empty() ? &object() : object().find(track.path);
  if (!target) throw NotFoundError(fmt::format("there is no object {}", track.path));
  const auto bound = [&](const Tracked& owner, const Type& type, void* address) {
    const Type::Field* field = type.findField(track.field);
    if (!field) throw NotFoundError(fmt::format("{} has no field {}", type.name(), track.field));
    return Binding{
        .track = &track, .owner = owner.liveness(), .address = address, .field = field, .before = {}};
  };
  if (track.component.empty()) {
    if (track.field == "active") return bound(*target, typeOf<SceneObject>(), target);
    return bound(*target, typeOf<Transform>(), &target->transform());
  }
  for (const auto& component : target->components()) {
    for (const Type* type = &component->type(); type; type = type->base()) {
      if (type->name() == track.component) return bound(*component, component->type(), component.get());
    }
  }
  throw NotFoundError(fmt::format("{} has no {}", target->name(), track.component));
}

void Animator::bind() {
  for (const auto& track : controller_->states()[state_].tracks) {
    try {
      Binding binding = resolve(track);
      binding.before = binding.field->get(*binding.field, binding.address, engine().assets());
      bindings_.push_back(std::move(binding));
    } catch (const Error& error) {
      report(fmt::format("{}: {}: {}", stateName(), track.name, error.what()));
    }
  }
}

void Animator::show() {
  // Setting a field may call code that plays another state.
  for (std::size_t i = 0; i < bindings_.size(); ++i) {
    if (!bindings_[i].owner.alive()) continue;
    const auto* track = bindings_[i].track;
    try {
      show(bindings_[i]);
    } catch (const std::exception& error) {
      report(fmt::format("{}: {}: {}", stateName(), track->name, error.what()));
    }
  }
}

void Animator::show(Binding& binding) {
  const auto& keys = binding.track->keys;
  const auto next = std::ranges::upper_bound(keys, time_, {}, &AnimatorController::Key::time);
  const auto& key = next == keys.begin() ? keys.front() : next[-1];
  const bool moves = next != keys.begin() && next != keys.end() && canMove(key.value);
  const bool blends = blended_ < blend_ && canMove(key.value);
  // What rests is set once, so that others may move it from there.
  if (!moves && !blends && binding.restsOn == &key) return;
  binding.restsOn = moves || blends ? nullptr : &key;

  Value value = key.value;
  if (moves) {
    const double way = (time_ - key.time) / (next->time - key.time);
    value = interpolate(key.value, next->value, next->curve.at(way), binding.before);
  }
  if (blends) value = interpolate(binding.before, value, blended_ / blend_, binding.before);
  binding.field->set(*binding.field, binding.address, value, engine().assets());
}

// --- problems

std::vector<std::string> Animator::check() const {
  if (!controller_) return {};
  std::vector<std::string> problems = controller_->problems();
  for (const State& state : controller_->states()) {
    const auto add = [&](const std::string& name, std::string_view problem) {
      problems.push_back(fmt::format("{}: {}: {}: {}", controller_->name(), state.name, name, problem));
    };
    for (const auto& track : state.tracks) {
      try {
        resolve(track);
      } catch (const Error& error) {
        add(track.name, error.what());
      }
    }
    for (const auto& call : state.calls) {
      const bool found = std::ranges::any_of(object().components(), [&](const auto& component) {
        return component->type().findOperation(call.operation) != nullptr;
      });
      if (!found) add(call.operation, "there is no such operation");
    }
  }
  return problems;
}

void Animator::report(std::string_view problem) const {
  engine().animators().report(
      fmt::format("{}: {}: {}", controller_ ? controller_->name() : "no animator", object().name(), problem));
}

}  // namespace quav
