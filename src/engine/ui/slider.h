#pragma once

#include "engine/ui/pointer_listener.h"
#include "engine/ui/progress_bar.h"

namespace quav {

// A progress bar whose value the player sets with a finger.
class Slider : public ProgressBar, public PointerListener {
 public:
  static void describe(TypeBuilder<Slider>& type);

  void OnPressed(const PointerEvent& event) override { follow(event); }
  void OnDragged(const PointerEvent& event) override { follow(event); }

 private:
  void follow(const PointerEvent& event) { setValue(partAt(event.positionOn(object()))); }
};

}  // namespace quav
