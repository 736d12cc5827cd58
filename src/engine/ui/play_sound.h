#pragma once

#include <array>
#include <memory>

#include "engine/audio/audio_clip.h"
#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

// Plays a sound when something happens to its object.
class PlaySound : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<PlaySound>& type);

  enum class Trigger { click, hoverStart, hoverEnd, press, release, call, activation, deactivation, start };
  Trigger trigger = Trigger::click;  // `call` leaves it to whoever calls `play`
  std::shared_ptr<AudioClip> clip;
  float volume = 1;
  float pitch = 1;

  virtual bool canPlay() const { return true; }
  void play();

  void OnActivated() override { happen(Trigger::activation); }
  void OnDeactivated() override { happen(Trigger::deactivation); }
  void OnStarted() override { happen(Trigger::start); }
  void OnHovered(bool over) override { happen(over ? Trigger::hoverStart : Trigger::hoverEnd); }
  void OnPressed(const PointerEvent&) override { happen(Trigger::press); }
  void OnReleased(const PointerEvent&) override { happen(Trigger::release); }
  void OnClicked(const PointerEvent&) override { happen(Trigger::click); }

 private:
  void happen(Trigger what) {
    if (what == trigger) play();
  }
};

constexpr auto enumNames(PlaySound::Trigger) {
  return std::array{"click", "hoverStart", "hoverEnd",     "press", "release",
                    "call",  "activation", "deactivation", "start"};
}

}  // namespace quav
