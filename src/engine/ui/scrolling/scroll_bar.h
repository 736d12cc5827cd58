#pragma once

#include "engine/ui/pointer_listener.h"
#include "engine/ui/progress_bar.h"

namespace quav {

class ScrollView;

// Shows which part of a scroll view's content is seen, and moves it. Its value runs from the start of the
// content to the end. An upright bar grows down.
class ScrollBar final : public ProgressBar, public PointerListener {
 public:
  static void describe(TypeBuilder<ScrollBar>& type);

  ScrollView* view() const { return view_.get(); }
  void setView(ScrollView* view) { view_ = view; }

  void OnCreated() override;
  void OnLateFrame() override;
  void OnPressed(const PointerEvent& event) override;
  void OnDragged(const PointerEvent& event) override;

 private:
  Part covered() const override;
  void follow(const PointerEvent& event);
  void moveView(float value);

  Ref<ScrollView> view_;
  float seen_ = 1;     // the part of the content that the view shows
  float grabbed_ = 0;  // where on the foreground the finger took hold
};

}  // namespace quav
