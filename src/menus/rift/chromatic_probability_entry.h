#pragma once

#include <cstdint>

#include "engine/math.h"
#include "engine/scene/component.h"

namespace quav {

class Label;
class MonsterStatic;
class SpriteWidget;

// One of the monsters that may come back from the rift: how likely, as a wheel that fills, and when.
class ChromaticProbabilityEntry final : public Component {
 public:
  static void describe(TypeBuilder<ChromaticProbabilityEntry>& type);

  void Init(const MonsterStatic& monster, std::int32_t chance);  // in parts of a billion
  void SetReturnTime(std::int64_t seconds);
  void StartFill();  // a whole turn a second
  int percent() const { return percent_; }

  void OnFrame() override;

 private:
  void show(float percent);

  int percent_ = 0;
  double fillStart_ = -1;  // below 0 while it doesn't fill

  Ref<SpriteWidget> itemSprite_, percentageSprite_;
  Ref<Label> percentLabel_, returnTimeLabel_;
  Color unlikely_, likely_;  // of the wheel
};

}  // namespace quav
