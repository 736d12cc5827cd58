#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animator/animator.h"
#include "engine/graphics/renderers/particle_system.h"
#include "media/anim2d/anim_renderer_2d.h"

namespace quav {

// Plays animations one after another on its object's renderer, and over again.
class AnimChainer : public Component {
 public:
  static void describe(TypeBuilder<AnimChainer>& type);

  std::vector<std::shared_ptr<AnimData2D>> anims;

  void OnStarted() override;
  void OnFrame() override;

 private:
  void show();

  std::size_t currentIndex_ = 0;
  Ref<AnimRenderer2D> animrenderer_;
};

// Destroys its object when the effect on it is over.
class ParticleExpiration : public Component {
 public:
  static void describe(TypeBuilder<ParticleExpiration>& type);

  enum class ExpirationType { SystemLife, Time };
  ExpirationType expirationType = ExpirationType::SystemLife;
  float expirationTime = 0;            // seconds
  Ref<ParticleSystem> particleSystem;  // the object's own unless set

  void OnCreated() override;
  void OnFrame() override;

 private:
  double startTime_ = -1;
};
constexpr auto enumNames(ParticleExpiration::ExpirationType) { return std::array{"SystemLife", "Time"}; }

// Tells when its object's animator leaves a state.
class OnAnimFinished : public Component {
 public:
  static void describe(TypeBuilder<OnAnimFinished>& type);

  std::string state;
  Event<Animator&, const std::string&> OnAnimationFinished;

  void OnStarted() override;

 private:
  void stateLeft(const std::string& left);
};

// Lets parameters of its object's animator count the seconds spent in a state.
class UpdateFloatDeltaTime : public Component {
 public:
  static void describe(TypeBuilder<UpdateFloatDeltaTime>& type);

  std::string state;
  std::vector<std::string> floats;

  void OnFrame() override;
};

}  // namespace quav
