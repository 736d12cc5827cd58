#pragma once

#include <memory>

#include "media/sync_midi_anim.h"
#include "model/catalogue/entities/monster_data_island.h"

namespace quav {

class ParticleSystem;

// A monster on the stage. It sings its part, and when it is touched it jumps and goes to sleep, or wakes up
// and joins in again.
class Singer : public Component {
 public:
  static void describe(TypeBuilder<Singer>& type);

  void touch();
  bool isAsleep() const { return asleep_; }

  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  void sing(AnimRenderer2D&, const std::shared_ptr<AnimData2D>&,
            const std::shared_ptr<AnimData2D>& animation);

  std::shared_ptr<MonsterDataIsland> monster_;
  std::shared_ptr<AnimData2D> surprise_;
  Ref<ParticleSystem> notes_;  // one flies up with each gesture

  std::shared_ptr<AnimController2D> surprised_;  // while it jumps
  bool asleep_ = false;
};

}  // namespace quav
