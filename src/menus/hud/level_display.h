#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/scene/component.h"

namespace quav {

class Label;
class ProgressBar;
class SpriteWidget;
class TweenScale;

// The player's level and the way to the next one. What was gained runs into the bar, level by level, and each
// new level opens its menu.
class LevelDisplay : public Component {
 public:
  static void describe(TypeBuilder<LevelDisplay>& type);

  void TweenXp();         // to what the player has now
  void SetXpImmediate();  // the same at once
  void reset();

  bool enableLevelUpMenu = true;  // as soon as nobody is taught; otherwise it waits until then

  void OnFrame() override;

 private:
  void reachNextLevel();
  void showLevel(std::int32_t level);
  void celebrate();
  void updateXpValueLabel();
  void updateLeadingSprite();

  std::optional<std::int32_t> shownLevel_ = 0;  // none for the highest
  std::vector<std::int32_t> celebrated_;        // levels whose menu has been called since the start
  // While it runs.
  std::optional<double> startTime_;
  float startCompletion_ = 0;
  std::int32_t newLevel_ = 0;
  float percentComplete_ = 0;  // of the new level, as a part of 1

  Ref<Label> levelLabel_, xpLabel_;
  Ref<ProgressBar> xpBar_;
  Ref<SpriteWidget> leadingSprite_;
  Ref<TweenScale> levelBump_;
};

}  // namespace quav
