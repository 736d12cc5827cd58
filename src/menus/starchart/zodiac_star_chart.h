#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/scene/component.h"
#include "engine/scene/routine.h"
#include "engine/tween/tweens.h"

namespace quav {

class AudioClip;
class EntityStatic;
class SpinnerBoardProgress;
class SpriteWidget;
class Template;
class Widget;

// A star of the chart. It shows the prize that lies there.
class ZodiacStarChartNode final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacStarChartNode>& type);

  void ShowPrize(const EntityStatic* prize);  // none once the player has it
  void TransitionIn();
  void LandingOn();
  void OnCreated() override { ShowPrize(nullptr); }

 private:
  Ref<SpriteWidget> prizeSprite_;
  Ref<SceneObject> prizeFrame_;
};

// The line from one star to the next, which lights up behind the figure.
class ZodiacStarChartPath final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacStarChartPath>& type);

  void Init(const SceneObject& from, const SceneObject& to);
  void SetCompletionPercentage(float part);  // 1 is all of it

 private:
  Ref<SpriteWidget> untraversedPath_, traversedPath_;
};

// A line that grows with something on its way from one star to the next.
class ZodiacStarChartConnectorTraversed final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacStarChartConnectorTraversed>& type);

  // A template may name all three instead.
  void Init(SceneObject& from, SceneObject& to, SceneObject& follows);
  void UpdateTransform();

  void OnStarted() override;
  void OnFrame() override;

 private:
  Ref<SceneObject> from_, to_, follows_;
};

// The picture of one board. The model has moved the player's token long before the figure gets there: the
// chart shows the way, and has the player collect what lies on it.
class ZodiacStarChart final : public Component {
 public:
  static void describe(TypeBuilder<ZodiacStarChart>& type);

  void Init(std::shared_ptr<SpinnerBoardProgress> progress);
  bool ReachedEnd() const;
  bool IsComplete() const;  // at the end, and nothing left to be had there
  bool isSettled() const { return isSettled_ && stepsToCome_ == 0; }  // where the token is

  // --- the figure; it collects no more than the player's token has reached
  void TraversalStepForward(int numSteps);  // after those that are still to come
  int stepsBehind() const;                  // from where all these lead to the player's token
  void FinishTraversal();                   // instead of those, to the last star
  void ResetTraversal();                    // back to the first star, with no line lit
  static Vec3 ToEggPosition(Vec3 point);    // on the chart

  void AddNode();  // for whoever draws a chart: one more star, which is not on the way yet

  void OnCreated() override;

  Event<> StarChartComplete;                   // the last prize is the player's
  Event<std::int32_t> StarChartRewardCollect;  // the prize of that slot needs a place on an island

 private:
  Routine<> play();
  Routine<> appear();
  Routine<> step();
  void collect();
  Vec3 placeOf(int step) const;  // of the figure there

  std::shared_ptr<SpinnerBoardProgress> progress_;
  int curStep_ = 0;  // where the figure stands
  int stepsToCome_ = 0;
  bool isSettled_ = false;
  TweenHandle move_;
  std::vector<Ref<ZodiacStarChartPath>> paths_;  // by the star that they leave

  // --- from the template
  std::vector<Ref<ZodiacStarChartNode>> traversalPath_;
  std::vector<Ref<ZodiacStarChartNode>> nodes_;  // in the order in which they appear: the way, unless set
  std::shared_ptr<Template> nodeTemplate_, pathTemplate_;
  Ref<SceneObject> lines_;  // hold the paths, below the stars
  Ref<Widget> egg_;         // the figure
  Ref<SpriteWidget> eggSprite_;
  std::vector<std::shared_ptr<AudioClip>> nodeIntroSfx_;  // one after another
  std::shared_ptr<AudioClip> eggMoveSfx_;
};

}  // namespace quav
