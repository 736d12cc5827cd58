#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "engine/animator/animator_controller.h"
#include "engine/scene/component.h"

namespace quav {

// Runs a state machine on its object: moves what the current state's tracks name below the object, and calls
// operations of the object's own components. Parameters only take effect in the animators' step of the frame,
// and a state's calls come in a later step than the one that entered it: never inside the call that set a
// trigger.
//
// A parameter, state, field or operation that does not exist is logged once, reads as 0 and does nothing.
// While its object is hidden an animator stands still; it goes on from there.
class Animator : public Component {
 public:
  static void describe(TypeBuilder<Animator>& type);

  const std::shared_ptr<AnimatorController>& controller() const { return controller_; }
  // Begins in its first state, with its parameters as authored.
  void setController(std::shared_ptr<AnimatorController> controller);

  // --- parameters
  void setInteger(const std::string& name, int value) { set(name, value); }
  void setFloat(const std::string& name, double value) { set(name, value); }
  void setBool(const std::string& name, bool value) { set(name, value); }
  void setTrigger(const std::string& name) { set(name, 1); }  // until a transition takes it
  void resetTrigger(const std::string& name) { set(name, 0); }
  int integer(const std::string& name) const;
  double number(const std::string& name) const;
  bool boolean(const std::string& name) const { return number(name) != 0; }  // also whether a trigger is set

  // --- states
  // At once, whatever the transitions say; also when it is in that state already.
  void play(const std::string& state);
  // Everything stays as it is until `play`.
  void stop() { stopped_ = true, ++visit_; }
  const std::string& stateName() const;  // empty without a controller
  // How much of the state has been played: 1 is all of it, and one that loops counts on.
  double normalizedTime() const;

  Event<const std::string&> onStateEnded;  // played to its end; one that loops has none
  Event<const std::string&> onStateLeft;

  // Also what the controller names and this object does not have.
  std::vector<std::string> check() const override;

  void OnActivated() override;
  void OnDeactivated() override;
  void OnDestroyed() override { ++visit_; }

 private:
  friend class Animators;
  using State = AnimatorController::State;
  using Transition = AnimatorController::Transition;

  // Where a track leads on this object.
  struct Binding {
    const AnimatorController::Track* track;
    Liveness owner;
    void* address;  // of the described thing, good while the owner lives
    const Type::Field* field;
    Value before;  // what it held when the state was entered
    const AnimatorController::Key* restsOn = nullptr;
  };

  std::optional<std::size_t> find(const std::string& parameter) const;
  void set(const std::string& parameter, double value);

  void step();
  void advance();
  bool callUntil(double time);
  void follow();
  bool holds(const Transition& transition) const;
  void enter(std::size_t state, double blend);
  void bind();
  void show();
  void show(Binding& binding);
  Binding resolve(const AnimatorController::Track& track) const;

  void report(std::string_view problem) const;

  std::shared_ptr<AnimatorController> controller_;
  std::vector<double> parameters_;
  bool stopped_ = false;

  std::size_t state_ = 0;
  long visit_ = 0;     // changes whenever the state is entered or given up, so that a running step notices
  bool fresh_ = true;  // entered, but not shown yet
  double time_ = 0;    // seconds within the state's round
  double rounds_ = 0;
  std::size_t nextCall_ = 0;
  bool ended_ = false;
  double blend_ = 0, blended_ = 0;  // seconds
  std::vector<Binding> bindings_;
};

}  // namespace quav
