#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "base/event.h"
#include "media/anim2d/anim_view_2d.h"

namespace quav {

// How an animation is played; those who ask for the same share a controller.
struct AnimData2DProperties {
  float timeScale = 1;
  bool bakedBaseline = false;
  bool operator==(const AnimData2DProperties&) const = default;
};

// Plays one animation: keeps its time, works out where every part is, and owns the mesh that shows them.
// Parts are named by their node id: their place among the animation's nodes, particle nodes behind the
// others.
class AnimController2D : public Tracked {
 public:
  static std::shared_ptr<AnimController2D> Create() { return std::make_shared<AnimController2D>(); }
  AnimController2D() : maxUpdateRate(MaxUpdateRateStatic()) {}

  // Begins another animation, or the same again.
  void Init(std::shared_ptr<AnimData2D> animdata);
  const std::shared_ptr<AnimData2D>& AnimData() const { return animdata_; }

  // --- time, in seconds of the animation
  // Goes on by that much of the game's time. Works the parts out only so many times a second.
  void OnFrame(float deltaTime);
  float CurrentTime() const { return currentTime_; }
  void setCurrentTime(float time);
  // Where the animation is when it has run for that long: in its range, whether it loops or stays at its end.
  float TimeInRange(float time) const;
  bool IsAnimationDone() const;
  bool isDirty() const { return isDirty_; }  // whether the last frame moved anything

  float TimeScale = 1;  // below 0 it runs backwards
  bool IsPlaying = true;
  bool ForceIgnoreLoop = false;
  bool bakedBaseline = false;  // places are counted from the baseline
  void ApplyAnimProperties(const AnimData2DProperties& properties);

  // --- parts
  int FindNodeIDByName(std::string_view name) const;  // -1 when there is none
  // In the object's space.
  Vec3 GetNodePosition(int nodeId, float zOffset = 0) const;
  Vec3 GetNodeScale(int nodeId) const;
  const AnimPropertiesDictionary& GetNodeProperties(int nodeId) const { return node(nodeId).Properties; }
  int getSpriteForNode(int nodeId) const;  // the image that it shows now, or -1
  const AnimData2DNode& node(int nodeId) const;
  int nodeStatesParticleOffset() const { return static_cast<int>(animdata_->Nodes.size()); }
  // The values of all its channels.
  std::span<const float, AnimData2DNode::ChannelCount> values(int nodeId) const {
    return std::span<const float, AnimData2DNode::ChannelCount>(
        &values_[static_cast<std::size_t>(nodeId) * AnimData2DNode::ChannelCount],
        AnimData2DNode::ChannelCount);
  }
  Vec2 Baseline() const { return baseline_; }  // where the ground is in the animation

  // --- what it shows
  const std::shared_ptr<quav::Mesh>& Mesh() const { return view_.Mesh(); }
  const std::vector<MaterialProperties>& Materials() const { return view_.Materials(); }
  Event<> OnUpdate;  // after the parts were worked out

  // Of controllers that are made from now on.
  static float MaxUpdateRateStatic();
  static void setMaxUpdateRateStatic(float rate);

 private:
  // A channel with several keys. The others never change.
  struct Moving {
    const std::vector<AnimData2DBezierKeyFrame>* keys;
    std::size_t value;  // its place among all values
    std::size_t key;    // where the last look ended
  };
  void addNode(const AnimData2DNode& node);
  void UpdateNodes(float time);

  float maxUpdateRate;
  float timeAcc_ = 0;          // not yet played
  float relativeTimeAcc_ = 0;  // below 0 the next update has to wait
  std::shared_ptr<AnimData2D> animdata_;
  std::vector<float> values_;
  std::vector<Moving> moving_;
  float currentTime_ = 0;
  bool isDirty_ = true;
  Vec2 baseline_{0};
  AnimView2D view_;
};

}  // namespace quav
