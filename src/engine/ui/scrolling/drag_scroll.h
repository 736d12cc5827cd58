#pragma once

#include "engine/scene/component.h"
#include "engine/ui/pointer_listener.h"

namespace quav {

class ScrollView;

// Lets a scroll view be dragged and wheeled by what lies in it: a row, a button, the ground behind them.
class DragScroll final : public Component, public PointerListener {
 public:
  static void describe(TypeBuilder<DragScroll>& type);

  // The nearest view above the object unless another one is set.
  ScrollView* view() const;
  void setView(ScrollView* view);

  void OnPressed(const PointerEvent&) override;
  void OnDragged(const PointerEvent& event) override;
  void OnReleased(const PointerEvent&) override;
  void OnScrolled(const PointerEvent&, float notches) override;
  void OnDeactivated() override;

 private:
  void letGo();

  Ref<ScrollView> view_;
  Ref<ScrollView> held_;  // pressed through this
};

}  // namespace quav
