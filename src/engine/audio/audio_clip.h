#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/assets/asset.h"

namespace quav {

// The samples of a sound, one run for each of its one or two channels. Voices share them with the clip, so
// that a clip may go while it is heard.
struct ClipSamples {
  int rate = 0;                    // a second
  std::vector<float> left, right;  // `right` is empty when there is one channel
};

// A recorded sound. It is decoded as soon as it is made, so that playing one never waits.
class AudioClip final : public Asset {
 public:
  explicit AudioClip(ClipSamples samples) : samples_(std::make_shared<ClipSamples>(std::move(samples))) {}

  int sampleRate() const { return samples_->rate; }
  int channels() const { return samples_->right.empty() ? 1 : 2; }
  std::size_t sampleCount() const { return samples_->left.size(); }  // of one channel
  double seconds() const { return samples_->rate ? double(sampleCount()) / samples_->rate : 0; }

  const std::shared_ptr<const ClipSamples>& samples() const { return samples_; }

 private:
  void releaseContent() override { samples_ = std::make_shared<ClipSamples>(); }

  std::shared_ptr<const ClipSamples> samples_;
};

// Reads WAV, OGG or FLAC. Gives none, and logs why, when the bytes are broken.
std::shared_ptr<AudioClip> readAudioClip(std::span<const std::byte> bytes, const std::string& name);

}  // namespace quav
