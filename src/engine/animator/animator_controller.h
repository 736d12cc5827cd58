#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/tween/curve.h"

namespace quav {

// A small state machine as data, which any number of animators run:
//
//   {
//     "parameters": { "Enter": "trigger", "Roll": 0, "Open": false },
//     "states": {
//       "Hidden": {},
//       "Entering": {
//         "tracks": {
//           "Card.scale": [[0, [0, 0, 1]], [0.3, [1, 1, 1], "backOut"]],
//           "Card/Title:Label.alpha": [[0.2, 0], [0.4, 1]]
//         },
//         "calls": [[0.3, "TransitionComplete"], [0.4, "PlaySound", "chime"]],
//         "next": [{ "to": "Hidden", "after": 1, "when": { "Roll": { "above": 2 } }, "blend": 0.1 }]
//       }
//     },
//     "always": [{ "to": "Entering", "when": { "Enter": true } }]
//   }
//
// It begins in the first state. A state lasts as long as its longest track or call, or its "duration" in
// seconds when that is longer; it may also have a "speed" and "loop": true. "after" counts in rounds of the
// state: 1 is its end, which is also what a transition without conditions waits for.
class AnimatorController final : public Asset {
 public:
  struct Parameter {
    std::string name;
    bool isTrigger = false;
    double value = 0;  // a boolean is 0 or 1
  };
  struct Condition {
    enum class Test { equal, unequal, above, below };
    std::size_t parameter = 0;
    Test test = Test::equal;
    double value = 1;
  };
  struct Transition {
    std::size_t to = 0;
    std::vector<Condition> when{};
    double after = 0;
    double blend = 0;  // seconds
  };
  struct Key {
    double time = 0;
    Value value{};
    Curve curve{};  // the way from the key before
  };
  // Moves a described field, or the position, angles, scale or activity of the object itself.
  struct Track {
    std::string name, path, component, field;
    std::vector<Key> keys{};  // at least one
  };
  struct Call {
    double time = 0;
    std::string operation{};
    Value argument{};
  };
  struct State {
    std::string name;
    double duration = 0, speed = 1;
    bool loop = false;
    std::vector<Track> tracks{};
    std::vector<Call> calls{};  // by time
    std::vector<Transition> next{};
  };

  // Throws when the data is no state machine at all. Whatever else is wrong is left out, logged and kept in
  // `problems`.
  AnimatorController(std::string name, const Value& data);

  const std::vector<Parameter>& parameters() const { return parameters_; }
  const std::vector<State>& states() const { return states_; }  // at least one
  const std::vector<Transition>& always() const { return always_; }
  std::optional<std::size_t> findParameter(std::string_view name) const;
  std::optional<std::size_t> findState(std::string_view name) const;

  const std::vector<std::string>& problems() const { return problems_; }

 private:
  template <class Read>
  void readEach(const Value& table, const std::string& where, const Read& read);
  void readParameter(const std::string& name, const Value& value);
  void readState(State& state, const Value& data);
  std::vector<Transition> readTransitions(const Value& list, const std::string& where);
  std::vector<Condition> readConditions(const Value& table) const;

  std::vector<Parameter> parameters_;
  std::vector<State> states_;
  std::vector<Transition> always_;
  std::vector<std::string> problems_;
};

}  // namespace quav
