#pragma once

#include <limits>
#include <memory>

#include "engine/audio/audio_clip.h"

namespace quav {

struct VoiceState;

// How loud something is on either side.
struct StereoGain {
  float left = 1, right = 1;
  friend StereoGain operator*(StereoGain gain, float factor) {
    return {gain.left * factor, gain.right * factor};
  }
};

// What a voice is to play, and when on the clock of Audio::time.
struct VoiceSettings {
  std::shared_ptr<const AudioClip> clip{};
  double startAt = 0;  // one that has passed means now
  double endAt = std::numeric_limits<double>::infinity();
  StereoGain gain{};
  float pitch = 1;  // 2 is an octave higher, and twice as fast
  bool loop = false;
  std::size_t firstSample = 0;  // of the clip
};

// One sound on its way to the ear, made by Audio::play. Letting go of the handle leaves the sound alone.
class Voice {
 public:
  Voice() = default;

  // From the moment it was scheduled, long before it is heard.
  bool isPlaying() const;
  std::size_t samplePosition() const;  // in the clip

  // Changes are heard at once, without a click.
  void setGain(StereoGain gain);
  void setPitch(float pitch);
  void setLoop(bool loop);

  // Silent from that time on, to the sample. It fades out in the seconds before, a few milliseconds at least.
  void endAt(double time, double fade = 0);
  void stop();

 private:
  friend class Audio;
  explicit Voice(std::shared_ptr<VoiceState> state) : state_(std::move(state)) {}
  std::shared_ptr<VoiceState> state_;
};

}  // namespace quav
