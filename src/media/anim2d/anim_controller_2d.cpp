#include "media/anim2d/anim_controller_2d.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "engine/engine.h"
#include "foundation/settings/project_settings.h"
#include "media/anim2d/anim_2d_constants.h"

namespace quav {
namespace {

constexpr const char* rateSetting = "AnimController2D.maxUpdateRate";

using Keys = std::vector<AnimData2DBezierKeyFrame>;

// A later key at exactly that time does not count yet when the search comes from before it.
std::size_t segmentAt(const Keys& keys, float time, std::size_t remembered) {
  const float past = time - keys[remembered].time;
  if (past < 0 && past > -0.5f) {
    std::size_t key = remembered;
    while (key > 0 && keys[key].time > time) --key;
    return key;
  }
  const std::size_t start = past < 0 ? 0 : remembered;
  std::size_t next = start + 1;
  while (next + 1 < keys.size() && keys[next].time < time) ++next;
  return std::max(start, next - 1);
}

float between(const AnimData2DBezierKeyFrame& from, const AnimData2DBezierKeyFrame& to, float time) {
  if (from.keytype == AnimData2DBezierKeyFrame::KeyType::Step || !(to.time > from.time)) return from.value;
  return from.value + (time - from.time) / (to.time - from.time) * (to.value - from.value);
}

float valueAt(const Keys& keys, float time, std::size_t& remembered) {
  // Nearly always it is still on its way between the same two.
  const auto* from = &keys[remembered];
  if (from->time <= time && time < from[1].time) return between(from[0], from[1], time);

  if (!(time > keys.front().time)) return keys.front().value;
  if (time >= keys.back().time) return keys.back().value;
  remembered = segmentAt(keys, time, remembered);
  return between(keys[remembered], keys[remembered + 1], time);
}

// What is left of a way that went round several times; a whole round is its end, not its start.
float lastRound(float way, float round) {
  const float rest = std::fmod(way, round);
  return rest > 0 ? rest : round;
}

}  // namespace

float AnimController2D::MaxUpdateRateStatic() {
  if (!Engine::exists()) return 30;
  return ProjectSettings::GlobalSettings().getSetting(rateSetting, 30.0f);
}

void AnimController2D::setMaxUpdateRateStatic(float rate) {
  ProjectSettings::GlobalSettings().setSetting(rateSetting, rate);
}

void AnimController2D::Init(std::shared_ptr<AnimData2D> animdata) {
  animdata_ = std::move(animdata);
  animdata_->InitCache();
  values_.clear();
  moving_.clear();
  for (const auto* nodes : {&animdata_->Nodes, &animdata_->ParticleNodes}) {
    for (const AnimData2DNode& node : *nodes) addNode(node);
  }

  timeAcc_ = relativeTimeAcc_ = 0;
  TimeScale = 1;
  IsPlaying = true;
  ForceIgnoreLoop = bakedBaseline = false;
  currentTime_ = animdata_->StartTime;
  UpdateNodes(currentTime_);

  const int ground = FindNodeIDByName("controlpoint_baseline");
  baseline_ = ground < 0 ? Vec2(0) : Vec2(GetNodePosition(ground));
  view_.Init(*this);
}

void AnimController2D::ApplyAnimProperties(const AnimData2DProperties& properties) {
  TimeScale = properties.timeScale;
  bakedBaseline = properties.bakedBaseline;
  view_.PrepareForRender(*this);
}

void AnimController2D::addNode(const AnimData2DNode& node) {
  for (const Keys& keys : node.BezierFramesTypes) {
    if (keys.size() > 1) moving_.push_back({&keys, values_.size(), 0});
    values_.push_back(keys.empty() ? 0 : keys.front().value);
  }
}

void AnimController2D::UpdateNodes(float time) {
  for (Moving& channel : moving_) values_[channel.value] = valueAt(*channel.keys, time, channel.key);
}

void AnimController2D::setCurrentTime(float time) {
  if (time == currentTime_ || std::isnan(time) || !animdata_) return;
  currentTime_ = std::max(std::min(time, animdata_->EndTime), animdata_->StartTime);
  UpdateNodes(currentTime_);
}

void AnimController2D::OnFrame(float deltaTime) {
  if (!IsPlaying || !animdata_) return;
  timeAcc_ += deltaTime;
  relativeTimeAcc_ += deltaTime;
  isDirty_ = relativeTimeAcc_ >= 0;
  if (!isDirty_) return;
  relativeTimeAcc_ = std::min(relativeTimeAcc_ - 1 / maxUpdateRate, 0.0f);

  setCurrentTime(TimeInRange(currentTime_ + std::exchange(timeAcc_, 0.0f) * TimeScale));
  view_.PrepareForRender(*this);
  OnUpdate();
}

float AnimController2D::TimeInRange(float time) const {
  const float start = animdata_->StartTime, end = animdata_->EndTime;
  if (animdata_->Looping && !ForceIgnoreLoop) {
    // What stands before 0 is only seen the first time. An animation too short to begin again stays at its
    // end.
    const float again = std::max(start, 0.0f);
    if (time > end && end > again) return again + lastRound(time - end, end - again);
    if (time < start && end > start) return end - lastRound(start - time, end - start);
  }
  return std::max(std::min(time, end), start);
}

bool AnimController2D::IsAnimationDone() const {
  if (!animdata_ || (animdata_->Looping && !ForceIgnoreLoop) || TimeScale == 0) return false;
  return currentTime_ == (TimeScale > 0 ? animdata_->EndTime : animdata_->StartTime);
}

const AnimData2DNode& AnimController2D::node(int nodeId) const {
  const int plain = nodeStatesParticleOffset();
  return nodeId < plain ? animdata_->Nodes.at(nodeId) : animdata_->ParticleNodes.at(nodeId - plain);
}

int AnimController2D::FindNodeIDByName(std::string_view name) const {
  const int count = nodeStatesParticleOffset() + static_cast<int>(animdata_->ParticleNodes.size());
  for (int id = 0; id < count; ++id) {
    if (node(id).Name == name) return id;
  }
  return -1;
}

Vec3 AnimController2D::GetNodePosition(int nodeId, float zOffset) const {
  const auto value = values(nodeId);
  const Vec2 place = Vec2(value[AnimData2DNode::PosX], value[AnimData2DNode::PosY]) * GLOBAL_RENDER_SCALE;
  return Vec3(bakedBaseline ? place - baseline_ : place, zOffset);
}

Vec3 AnimController2D::GetNodeScale(int nodeId) const {
  const auto value = values(nodeId);
  return {value[AnimData2DNode::ScaleX], value[AnimData2DNode::ScaleY], 1};
}

int AnimController2D::getSpriteForNode(int nodeId) const {
  const auto& images = node(nodeId).ImageIndexLocal2Global;
  if (images.empty()) return -1;
  const int local = truncateTo<int>(values(nodeId)[AnimData2DNode::ImageIndex] + 0.5f);
  return images[std::clamp(local, 0, static_cast<int>(images.size()) - 1)];
}

}  // namespace quav
