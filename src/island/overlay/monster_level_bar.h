#pragma once

#include <cstdint>
#include <memory>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/tween/tweens.h"

namespace quav {

class Label;
class Monster;
class ProgressBar;
class Template;
class UIGameEntity;

// A monster's level, and how far it is to the next one. What the monster gains runs into the bar level by
// level; behind it, a second one shows where more experience would lead.
class MonsterLevelBar : public Component {
 public:
  static void describe(TypeBuilder<MonsterLevelBar>& type);

  // Follows the monster on the island, or stays where it is.
  void Init(UIGameEntity& monster, bool hide, bool follow);
  void UpdateProgress();                        // to what the monster has now
  void UpdateLeadingProgress(std::int64_t xp);  // with so much more
  void fadeIn() { fadeTo(1); }
  void fadeOut() { fadeTo(0); }  // and is gone then

  Event<> TweenStarted, TweenComplete, LeadingTweenStarted, LeadingTweenComplete;

  void OnFrame() override;

 private:
  // Levels with their fraction: 3.5 is half way from the third to the fourth. Each level, or what is to be
  // done of it, takes equally long.
  struct Run {
    double shown = 0, goal = 0, speed = 0;
    bool isOver() const { return shown == goal; }
    void start(double newGoal);
    void step(double delta);

   private:
    double stop() const;  // the next whole level on the way, or the goal
  };

  const Monster* monster() const;
  void show();
  void sparkle();
  void fadeTo(float alpha);

  Ref<UIGameEntity> target_;
  std::int64_t leadingXp_ = 0;
  Run progress_, leading_;
  TweenHandle fade_;

  std::shared_ptr<Template> levelUpParticleTemplate_;  // around the monster, at each level that it passes
  Ref<ProgressBar> progressBar_, leadingFill_;
  Ref<Label> levelLabel_;
};

}  // namespace quav
