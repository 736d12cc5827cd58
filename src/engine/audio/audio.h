#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <future>
#include <memory>
#include <span>
#include <vector>

#include "engine/audio/voice.h"
#include "engine/math.h"

namespace quav {

class AudioListener;
class AudioSource;
class Engine;
class Mixer;

// Plays sounds on a sample clock, as 48,000 stereo samples a second. The sound card drives the clock; without
// one the frames do, and the same calls give the same samples at any frame rate.
class Audio {
 public:
  explicit Audio(Engine& engine);
  Audio(const Audio&) = delete;
  ~Audio();

  // The clock, in seconds: when the next sample that is not mixed yet will be heard.
  double time() const;

  // Notes can be scheduled by the thousand; those that have ended cost nothing.
  Voice play(const VoiceSettings& settings);
  std::size_t voiceCount() const { return voices_.size(); }

  // --- all sounds together
  // Sources follow it unless they ignore it; plain voices are as loud as their own gain says.
  float volume() const { return volume_; }
  void setVolume(float volume) { volume_ = volume; }
  // The clock stands still meanwhile, so that scheduled music goes on where it was.
  bool isPaused() const;
  void setPaused(bool paused);

  // What the listener hears of a sound at that place. It halves with each doubling of the distance between
  // `minDistance` and `maxDistance`.
  StereoGain gainAt(const Vec3& place, float minDistance, float maxDistance) const;

  // --- listening in, while no sound card drives the clock
  // Gets everything that is mixed from now on, as pairs of left and right.
  using Recorder = std::function<void(std::span<const float> samples)>;
  void record(Recorder recorder) { recorder_ = std::move(recorder); }
  // The same into a WAV file, complete once the engine ends. Throws when it cannot be made, and the frame
  // that cannot be written throws too.
  void recordTo(const std::filesystem::path& file);

  void step(double delta);

 private:
  friend class AudioListener;
  friend class AudioSource;
  struct Device;

  void lookForDevice(double delta);

  std::unique_ptr<Mixer> mixer_;
  std::vector<std::shared_ptr<VoiceState>> voices_;  // the mixer borrows them until they have ended
  std::vector<AudioListener*> listeners_;            // active ones; the last counts
  std::vector<AudioSource*> sources_;                // active ones
  float volume_ = 1;

  double elapsed_ = 0;  // seconds of frames
  std::int64_t elapsedSamples_ = 0;
  Recorder recorder_;

  bool wantsDevice_;
  double untilLook_ = 0, pause_ = 1;  // seconds, while there is no device
  std::unique_ptr<Device> device_;    // stops calling the mixer before that goes
  std::future<std::unique_ptr<Device>> coming_;
};

}  // namespace quav
