#include "engine/animator/animator_controller.h"

#include <algorithm>

#include "base/log.h"

namespace quav {
namespace {

using Controller = AnimatorController;

double numberOf(const Value& value) {
  return value.kind() == Value::Kind::boolean ? value.boolean() : value.number();
}

// "Card/Title:Label.alpha", or "Card.position" for the object itself.
Controller::Track readTrack(const std::string& name, const Value& keys) {
  Controller::Track track{.name = name, .path = {}, .component = {}, .field = {}};
  const auto dot = name.rfind('.');
  if (dot == name.npos) throw FormatError("a track names a field after a dot");
  const auto colon = name.rfind(':', dot);
  track.field = name.substr(dot + 1);
  track.path = name.substr(0, std::min(colon, dot));
  if (colon != name.npos) track.component = name.substr(colon + 1, dot - colon - 1);

  FieldContext plain;
  for (const Value& element : keys.list()) {
    const List& parts = element.list();
    if (parts.size() < 2 || parts.size() > 3) throw FormatError("a key is a time, a value and maybe a curve");
    Controller::Key& key =
        track.keys.emplace_back(Controller::Key{.time = parts[0].number(), .value = parts[1]});
    if (parts.size() == 3) FieldTraits<Curve>::read(key.curve, parts[2], plain);
  }
  if (track.keys.empty()) throw FormatError("a track needs a key");
  if (!std::ranges::is_sorted(track.keys, {}, &Controller::Key::time)) throw FormatError("the times go back");
  return track;
}

std::vector<Controller::Call> readCalls(const Value& list) {
  std::vector<Controller::Call> calls;
  for (const Value& element : list.list()) {
    const List& parts = element.list();
    if (parts.size() < 2 || parts.size() > 3)
      throw FormatError("a call is a time, an operation and maybe an argument");
    calls.push_back({parts[0].number(), parts[1].text(), parts.size() == 3 ? parts[2] : Value()});
  }
  std::ranges::stable_sort(calls, {}, &Controller::Call::time);
  return calls;
}

}  // namespace

AnimatorController::AnimatorController(std::string name, const Value& data) {
  setName(std::move(name));
  const Value* states = data.table().find("states");
  if (!states || states->table().empty()) throw FormatError("an animator needs a state");
  // Names first, since states lead to each other.
  for (const auto& [state, settings] : states->table()) states_.push_back({.name = state});
  if (const Value* parameters = data.table().find("parameters")) {
    readEach(*parameters, "parameters",
             [&](const auto& key, const Value& value) { readParameter(key, value); });
  }
  readEach(data, "animator", [&](const std::string& key, const Value& value) {
    if (key == "always")
      always_ = readTransitions(value, "always");
    else if (key != "parameters" && key != "states")
      throw NotFoundError("animators have no such setting");
  });
  readEach(*states, "states", [&](const std::string& state, const Value& settings) {
    readState(states_[*findState(state)], settings);
  });
  for (const std::string& problem : problems_) Log::warning("{}", problem);
}

// What does not read is a problem of its own, and the rest goes on.
template <class Read>
void AnimatorController::readEach(const Value& table, const std::string& where, const Read& read) {
  for (const auto& [key, value] : table.table()) {
    try {
      read(key, value);
    } catch (const Error& error) {
      problems_.push_back(fmt::format("{}: {}: {}: {}", name(), where, key, error.what()));
    }
  }
}

void AnimatorController::readParameter(const std::string& name, const Value& value) {
  if (!value.isText()) {
    parameters_.push_back({.name = name, .value = numberOf(value)});
  } else if (value.text() == "trigger") {
    parameters_.push_back({.name = name, .isTrigger = true});
  } else {
    throw FormatError("a parameter is \"trigger\" or the value with which it begins");
  }
}

void AnimatorController::readState(State& state, const Value& data) {
  readEach(data, state.name, [&](const std::string& key, const Value& value) {
    if (key == "duration")
      state.duration = std::max(0.0, value.number());
    else if (key == "speed")
      state.speed = std::max(0.0, value.number());
    else if (key == "loop")
      state.loop = value.boolean();
    else if (key == "calls")
      state.calls = readCalls(value);
    else if (key == "next")
      state.next = readTransitions(value, state.name);
    else if (key == "tracks") {
      readEach(value, state.name, [&](const std::string& track, const Value& keys) {
        state.tracks.push_back(readTrack(track, keys));
      });
    } else {
      throw NotFoundError("states have no such setting");
    }
  });
  for (const Track& track : state.tracks) state.duration = std::max(state.duration, track.keys.back().time);
  if (!state.calls.empty()) state.duration = std::max(state.duration, state.calls.back().time);
}

std::vector<AnimatorController::Transition> AnimatorController::readTransitions(const Value& list,
                                                                                const std::string& where) {
  std::vector<Transition> transitions;
  for (const Value& element : list.list()) {
    Transition transition;
    std::optional<std::size_t> to;
    std::optional<double> after;
    const std::size_t problemsBefore = problems_.size();
    readEach(element, where, [&](const std::string& key, const Value& value) {
      if (key == "to") {
        to = findState(value.text());
        if (!to) throw NotFoundError("there is no state " + value.text());
      } else if (key == "when") {
        transition.when = readConditions(value);
      } else if (key == "after") {
        after = value.number();
      } else if (key == "blend") {
        transition.blend = value.number();
      } else {
        throw NotFoundError("transitions have no such setting");
      }
    });
    // One with half its conditions would be taken at the wrong time.
    if (problems_.size() > problemsBefore) continue;
    if (!to) throw NotFoundError("a transition needs a state to go to");
    transition.to = *to;
    transition.after = after.value_or(transition.when.empty() ? 1 : 0);
    transitions.push_back(std::move(transition));
  }
  return transitions;
}

std::vector<AnimatorController::Condition> AnimatorController::readConditions(const Value& table) const {
  using Test = Condition::Test;
  static const std::pair<std::string_view, Test> tests[] = {
      {"not", Test::unequal}, {"above", Test::above}, {"below", Test::below}};
  std::vector<Condition> conditions;
  for (const auto& [name, value] : table.table()) {
    const auto parameter = findParameter(name);
    if (!parameter) throw NotFoundError("there is no parameter " + name);
    if (!value.isTable()) {
      conditions.push_back({*parameter, Test::equal, numberOf(value)});
      continue;
    }
    for (const auto& [key, bound] : value.table()) {
      const auto test = std::ranges::find(tests, key, &std::pair<std::string_view, Test>::first);
      if (test == std::end(tests)) throw NotFoundError("there is no comparison " + key);
      conditions.push_back({*parameter, test->second, numberOf(bound)});
    }
  }
  return conditions;
}

namespace {

template <class Named>
std::optional<std::size_t> indexOf(const std::vector<Named>& all, std::string_view name) {
  const auto found = std::ranges::find(all, name, &Named::name);
  if (found == all.end()) return {};
  return static_cast<std::size_t>(found - all.begin());
}

}  // namespace

std::optional<std::size_t> AnimatorController::findParameter(std::string_view name) const {
  return indexOf(parameters_, name);
}
std::optional<std::size_t> AnimatorController::findState(std::string_view name) const {
  return indexOf(states_, name);
}

}  // namespace quav
