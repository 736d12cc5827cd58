#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <limits>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/audio/voice.h"

namespace quav {

// One voice, as its handle and the mixer see it from their two threads.
struct VoiceState {
  static constexpr std::int64_t never = std::numeric_limits<std::int64_t>::max();
  static constexpr std::int64_t shortestFade = 128, longestFade = 1 << 20;  // samples

  // --- fixed before the mixer hears of it
  std::shared_ptr<const ClipSamples> clip;
  std::int64_t startAt = 0;  // in samples of the mixer's clock

  // --- wishes of the game
  std::atomic<float> left = 1, right = 1;
  std::atomic<float> pitch = 1;
  std::atomic<bool> loop = false;
  std::atomic<std::int64_t> wishedFade = shortestFade;  // set before `endAt`, which tells of it
  std::atomic<std::int64_t> endAt = never;

  // --- news from the mixer
  std::atomic<std::int64_t> samplePosition = 0;
  std::atomic<bool> ended = false;  // the mixer has forgotten it

  // --- the mixer's own
  bool started = false;
  std::int64_t position = 0;  // in the clip, with 32 bits after the point: adding up never drifts
  std::int64_t wishedEnd = never, end = never;
  std::int64_t fade = shortestFade;  // how long before the end it grows quieter
  float leftNow = 0, rightNow = 0;
};

// Adds up voices, sample by sample. What it gives depends on the clock alone, not on how many samples are
// asked for at a time.
class Mixer {
 public:
  static constexpr int rate = 48000;
  static std::int64_t sampleAt(double seconds);  // the nearest one

  // The next sample to be mixed. Any thread may ask.
  std::int64_t clock() const { return clock_.load(std::memory_order_acquire); }

  // The voice must live until it has `ended`.
  void add(VoiceState& voice);
  void setPaused(bool paused) { paused_ = paused; }
  bool isPaused() const { return paused_; }

  // Fills pairs of left and right, never beyond full scale.
  void mix(std::span<float> pairs);

 private:
  static constexpr int blockSize = 512;
  static constexpr int fullyOpen = 256;
  using Block = std::array<float, blockSize>;

  void mixBlock(int count);
  bool mixVoice(VoiceState& voice, int count);  // says whether it goes on
  void addSamples(VoiceState& voice, std::int64_t time, const float* left, const float* right, int count);
  void writeLimited(float* pairs, int count, int opening);

  std::atomic<std::int64_t> clock_ = 0;
  std::atomic<bool> paused_ = false;

  std::mutex newVoicesMutex_;  // held to hand them over, never while mixing
  std::vector<VoiceState*> newVoices_;
  std::vector<VoiceState*> voices_;  // in the order added, since the order of a sum shows in its last bits

  Block left_, right_;                    // the sum
  Block resampledLeft_, resampledRight_;  // of one voice
  int openness_ = fullyOpen;              // falls to 0 when paused, without a click
  float peak_ = 1;
};

}  // namespace quav
