#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>

namespace quav {
namespace {

constexpr std::int64_t one = std::int64_t{1} << 32;  // one sample of a clip
constexpr float gainStep = 1.0f / 256;  // the most that a gain changes from one sample to the next

// A smooth curve through four neighbouring samples, between the middle two.
float curve(const float* near, float factor) {
  const float slope = (near[2] - near[0]) * 0.5f;
  const float fall = near[1] - near[2];
  const float bend = slope + fall;
  const float twist = bend + fall + (near[3] - near[1]) * 0.5f;
  return ((twist * factor - (bend + twist)) * factor + slope) * factor + near[1];
}

// Plays on from `position` (see VoiceState) in steps of `step`.
void resample(const std::vector<float>& samples, bool loop, std::int64_t position, std::int64_t step,
              float* out, int count) {
  const auto size = static_cast<std::int64_t>(samples.size());
  const auto at = [&](std::int64_t index) {
    if (index >= 0 && index < size) return samples[index];
    return loop ? samples[(index + size) % size] : 0.0f;
  };
  const auto factor = [](std::int64_t position) {
    return static_cast<float>(static_cast<std::int32_t>((position & (one - 1)) >> 1)) * (2.0f / one);
  };
  const std::int64_t innerEnd = (size - 2) * one;  // up to here a sample has all its neighbours
  for (int i = 0; i < count;) {
    for (; i < count && (position < one || position >= innerEnd); ++i, position += step) {
      const std::int64_t index = position >> 32;
      const float near[] = {at(index - 1), at(index), at(index + 1), at(index + 2)};
      out[i] = curve(near, factor(position));
    }
    for (; i < count && position < innerEnd; ++i, position += step) {
      out[i] = curve(&samples[(position >> 32) - 1], factor(position));
    }
  }
}

// What the coming end leaves of a voice.
float fadeAt(const VoiceState& voice, std::int64_t time) {
  return static_cast<float>(std::min(voice.end - time, voice.fade)) / static_cast<float>(voice.fade);
}

float approach(float from, float to) { return from + std::clamp(to - from, -gainStep, gainStep); }

}  // namespace

std::int64_t Mixer::sampleAt(double seconds) {
  constexpr double longest = 1e9;  // thirty years
  if (!(seconds > 0)) return 0;
  return seconds < longest ? std::llround(seconds * rate) : VoiceState::never;
}

void Mixer::add(VoiceState& voice) {
  const std::scoped_lock lock(newVoicesMutex_);
  newVoices_.push_back(&voice);
}

void Mixer::mix(std::span<float> pairs) {
  {
    const std::scoped_lock lock(newVoicesMutex_);
    voices_.insert(voices_.end(), newVoices_.begin(), newVoices_.end());
    newVoices_.clear();
  }
  const bool paused = paused_;
  while (!pairs.empty()) {
    int count = static_cast<int>(std::min<std::size_t>(pairs.size() / 2, blockSize));
    const int opening = paused ? -1 : openness_ < fullyOpen ? 1 : 0;
    if (opening != 0) count = std::min(count, paused ? openness_ : fullyOpen - openness_);
    if (count == 0) return void(std::ranges::fill(pairs, 0.0f));
    mixBlock(count);
    writeLimited(pairs.data(), count, opening);
    clock_.store(clock() + count, std::memory_order_release);
    pairs = pairs.subspan(2 * count);
  }
}

void Mixer::mixBlock(int count) {
  std::fill_n(left_.begin(), count, 0.0f);
  std::fill_n(right_.begin(), count, 0.0f);
  std::erase_if(voices_, [&](VoiceState* voice) {
    if (mixVoice(*voice, count)) return false;
    voice->ended.store(true, std::memory_order_release);  // the last touch: its owner may free it now
    return true;
  });
}

bool Mixer::mixVoice(VoiceState& voice, int count) {
  const std::int64_t now = clock();
  const std::int64_t wishedEnd = voice.endAt;
  if (!voice.started) {
    const std::int64_t start = std::max(now, voice.startAt);
    if (wishedEnd <= start) return false;
    if (start >= now + count) return true;
    voice.started = true;
    voice.wishedEnd = voice.end = wishedEnd;
    voice.fade = voice.wishedFade;
    // One that starts in the middle of its clip would click.
    voice.leftNow = voice.position > 0 ? 0.0f : voice.left.load();
    voice.rightNow = voice.position > 0 ? 0.0f : voice.right.load();
  }
  if (wishedEnd != voice.wishedEnd) {
    // One that is to end at once still needs time to fade, unless it fades already.
    voice.wishedEnd = wishedEnd;
    const std::int64_t end = std::max(wishedEnd, std::min(voice.end, now + VoiceState::shortestFade));
    if (end != voice.end) {
      const float heard = fadeAt(voice, now);
      voice.end = end;
      voice.fade = std::min(voice.wishedFade.load(), end - now);
      voice.leftNow *= heard;
      voice.rightNow *= heard;
    }
  }

  const ClipSamples& clip = *voice.clip;
  const bool stereo = !clip.right.empty(), loop = voice.loop;
  const std::int64_t size = static_cast<std::int64_t>(clip.left.size()) * one;
  // Never quite zero, so that the time to the clip's end can be worked out.
  const auto step = std::max<std::int64_t>(1, std::llround(double{voice.pitch} * clip.rate / rate * one));

  std::int64_t time = std::max(now, std::min(voice.startAt, now + count));
  const std::int64_t until = std::min(now + count, voice.end);
  while (time < until) {
    const std::int64_t left = (size - voice.position + step - 1) / step;  // before the clip ends
    const int run = static_cast<int>(std::min(until - time, left));
    if (step == one && voice.position % one == 0) {
      const std::int64_t index = voice.position / one;
      addSamples(voice, time, &clip.left[index], stereo ? &clip.right[index] : &clip.left[index], run);
    } else {
      resample(clip.left, loop, voice.position, step, resampledLeft_.data(), run);
      if (stereo) resample(clip.right, loop, voice.position, step, resampledRight_.data(), run);
      addSamples(voice, time, resampledLeft_.data(), (stereo ? resampledRight_ : resampledLeft_).data(), run);
    }
    time += run;
    voice.position += run * step;
    if (voice.position >= size) {
      if (!loop) return false;
      voice.position %= size;
    }
  }
  voice.samplePosition.store(voice.position / one, std::memory_order_relaxed);
  return time < voice.end;
}

void Mixer::addSamples(VoiceState& voice, std::int64_t time, const float* left, const float* right,
                       int count) {
  float* sumLeft = &left_[time - clock()];
  float* sumRight = &right_[time - clock()];
  const float wishedLeft = voice.left, wishedRight = voice.right;
  float gainLeft = voice.leftNow, gainRight = voice.rightNow;

  if (gainLeft == wishedLeft && gainRight == wishedRight && time + count <= voice.end - voice.fade) {
    for (int i = 0; i < count; ++i) {
      sumLeft[i] += left[i] * gainLeft;
      sumRight[i] += right[i] * gainRight;
    }
    return;
  }
  for (int i = 0; i < count; ++i) {
    const float fade = fadeAt(voice, time + i);
    sumLeft[i] += left[i] * (gainLeft * fade);
    sumRight[i] += right[i] * (gainRight * fade);
    gainLeft = approach(gainLeft, wishedLeft);
    gainRight = approach(gainRight, wishedRight);
  }
  voice.leftNow = gainLeft;
  voice.rightNow = gainRight;
}

// When many sing at once their sum is turned down, and slowly up again; what fits is left as it is.
void Mixer::writeLimited(float* pairs, int count, int opening) {
  constexpr float recovery = 0.9998f;  // in a tenth of a second to a third
  for (int i = 0; i < count; ++i) {
    peak_ = std::max({1.0f, peak_ * recovery, std::abs(left_[i]), std::abs(right_[i])});
    const float gain = static_cast<float>(openness_) / fullyOpen / peak_;
    openness_ += opening;
    pairs[2 * i] = left_[i] * gain;
    pairs[2 * i + 1] = right_[i] * gain;
  }
}

}  // namespace quav
