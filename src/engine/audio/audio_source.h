#pragma once

#include <memory>
#include <vector>

#include "engine/audio/voice.h"
#include "engine/scene/component.h"

namespace quav {

// Plays clips from the place of its object. Hiding the object or disabling the component ends them.
class AudioSource final : public Component {
 public:
  static void describe(TypeBuilder<AudioSource>& type);

  // --- settings, followed by what already plays
  std::shared_ptr<AudioClip> clip;  // for the next play
  float volume = 1;
  float pitch = 1;
  bool loop = false;
  bool mute = false;
  bool ignoreListenerVolume = false;
  float spatialBlend = 0;   // 0 is the same everywhere, 1 follows distance and side
  float minDistance = 1;    // full volume up to here
  float maxDistance = 500;  // no quieter from here on

  // --- playing; each start cuts off the one before, except for one-shots
  void play() { startAt(0); }
  void startAt(double time);  // on the clock of Audio::time
  // Of what `play` or `startAt` began; it fades out in the seconds before.
  void endAt(double time, double fade = 0);
  void playOneShot(std::shared_ptr<AudioClip> clip, float volumeScale = 1);
  void stop();  // one-shots too

  // From the moment of scheduling on, one-shots included.
  bool isPlaying() const;

  // In the clip. Set while nothing plays, it is where the next play begins.
  std::size_t samplePosition() const;
  void setSamplePosition(std::size_t sample);

  void OnActivated() override;
  void OnDeactivated() override;

 private:
  friend class Audio;
  struct OneShot {
    Voice voice;
    float volumeScale;
  };

  void start(double startAt, double endAt);
  void update();  // hands the settings on to the voices
  StereoGain gain() const;

  Voice voice_;
  double startAt_ = 0, endAt_ = 0;  // of that voice
  std::vector<OneShot> oneShots_;
  std::size_t firstSample_ = 0;
};

}  // namespace quav
