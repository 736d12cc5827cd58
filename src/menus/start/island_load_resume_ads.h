#pragma once

#include <cstdint>
#include <optional>

#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

// The advertisements that come by themselves: with the first island, and when the player has been away for a
// while.
class IslandLoadResumeAds : public SingletonBehaviour<IslandLoadResumeAds> {
 public:
  static void describe(TypeBuilder<IslandLoadResumeAds>& type) { type.base<Component>(); }
  void OnCreated() override;
  void OnAppFocused(bool focused) override;

 private:
  void tryToShow();
  bool maySeeAnother() const;

  bool isShowingAd_ = false;
  std::optional<std::int64_t> focusExitTime_;  // since the Unix epoch, in milliseconds
};

}  // namespace quav
