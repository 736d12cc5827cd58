#pragma once

#include "menus/options/option_page_script.h"

namespace quav {

class ScrollBar;

// Who has made the game. The names roll by themselves; whoever stays to the end has seen them.
class CreditsMenuScript final : public OptionPageScript {
 public:
  static void describe(TypeBuilder<CreditsMenuScript>& type);
  void OnStarted() override;
  void OnFrame() override;

 private:
  float scrollTime_ = 30;  // seconds
  double startTime_ = 0;
  Ref<ScrollBar> scrollBar_;
};

}  // namespace quav
