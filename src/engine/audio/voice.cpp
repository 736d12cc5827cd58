#include "engine/audio/voice.h"

#include <algorithm>

#include "engine/audio/mixer.h"

namespace quav {
namespace {

// No number from outside may spoil the sum of all voices.
float bounded(float value, float highest) { return value > 0 ? std::min(value, highest) : 0; }

}  // namespace

bool Voice::isPlaying() const { return state_ && !state_->ended.load(std::memory_order_acquire); }

std::size_t Voice::samplePosition() const { return state_ ? state_->samplePosition.load() : 0; }

void Voice::setGain(StereoGain gain) {
  if (!state_) return;
  state_->left = bounded(gain.left, 16);
  state_->right = bounded(gain.right, 16);
}

void Voice::setPitch(float pitch) {
  if (state_) state_->pitch = bounded(pitch, 64);
}

void Voice::setLoop(bool loop) {
  if (state_) state_->loop = loop;
}

void Voice::endAt(double time, double fade) {
  if (!state_) return;
  state_->wishedFade = std::clamp(Mixer::sampleAt(fade), VoiceState::shortestFade, VoiceState::longestFade);
  state_->endAt = Mixer::sampleAt(time);
}

void Voice::stop() { endAt(0); }

}  // namespace quav
