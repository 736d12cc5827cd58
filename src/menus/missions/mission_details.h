#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/event.h"
#include "engine/math.h"
#include "menus/missions/loot_odds.h"
#include "ui/entries/entity_static_representation.h"

namespace quav {

class Label;
class Layout;
class SpriteWidget;
class Template;
class TweenAlpha;
class TweenScale;

// What may come of a mission, and how long it takes. It is there only while there is one to tell of.
class MissionDetails final : public Component {
 public:
  static void describe(TypeBuilder<MissionDetails>& type);

  void Show(const std::vector<PossibleReward>& rewards, std::int32_t seconds);
  void Hide();
  void BeginMission() { begun(); }
  Event<> begun;

 private:
  std::shared_ptr<Template> rewardTemplate_;
  Ref<SceneObject> sure_;  // there only when something is
  Ref<Layout> sureGrid_, rewardGrid_;
  Ref<Label> timeLabel_;
  Ref<TweenAlpha> alphaTween_;
  Ref<TweenScale> scaleTween_;
};

// One of these things in a ring, which fills up to its chance.
class MissionRewardEntry final : public EntityStaticRepresentation {
 public:
  static void describe(TypeBuilder<MissionRewardEntry>& type);

  void Init(const PossibleReward& reward);
  void StartFill();

 private:
  void show(float part);

  Ref<SpriteWidget> itemSprite_, percentageSprite_;
  Ref<Label> percentLabel_, countLabel_;
  Color rareColor_, certainColor_;  // of the ring
  float share_ = 0;
};

}  // namespace quav
