#include "engine/audio/audio_source.h"

#include <limits>

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/scene_object.h"

namespace quav {

void AudioSource::describe(TypeBuilder<AudioSource>& type) {
  type.base<Component>();
  type.fields<&AudioSource::clip, &AudioSource::volume, &AudioSource::pitch, &AudioSource::loop,
              &AudioSource::mute, &AudioSource::ignoreListenerVolume, &AudioSource::spatialBlend,
              &AudioSource::minDistance, &AudioSource::maxDistance>();
  type.operation("Play", &AudioSource::play);
  type.operation("Stop", &AudioSource::stop);
}

void AudioSource::startAt(double time) {
  voice_.stop();
  start(time, std::numeric_limits<double>::infinity());
}

void AudioSource::start(double startAt, double endAt) {
  startAt_ = startAt;
  endAt_ = endAt;
  if (!isActive()) return;
  voice_ = engine().audio().play({.clip = clip,
                                  .startAt = startAt,
                                  .endAt = endAt,
                                  .gain = gain(),
                                  .pitch = pitch,
                                  .loop = loop,
                                  .firstSample = std::exchange(firstSample_, 0)});
}

void AudioSource::endAt(double time, double fade) {
  endAt_ = time;
  voice_.endAt(time, fade);
}

void AudioSource::playOneShot(std::shared_ptr<AudioClip> clip, float volumeScale) {
  if (!isActive()) return;
  oneShots_.push_back(
      {engine().audio().play({.clip = std::move(clip), .gain = gain() * volumeScale, .pitch = pitch}),
       volumeScale});
}

void AudioSource::stop() {
  voice_.stop();
  for (OneShot& shot : oneShots_) shot.voice.stop();
  voice_ = {};
  oneShots_.clear();
  firstSample_ = 0;
}

bool AudioSource::isPlaying() const {
  return voice_.isPlaying() ||
         std::ranges::any_of(oneShots_, [](const OneShot& shot) { return shot.voice.isPlaying(); });
}

std::size_t AudioSource::samplePosition() const {
  return voice_.isPlaying() ? voice_.samplePosition() : firstSample_;
}

void AudioSource::setSamplePosition(std::size_t sample) {
  firstSample_ = sample;
  if (!voice_.isPlaying()) return;
  voice_.stop();
  start(startAt_, endAt_);
}

void AudioSource::OnActivated() { engine().audio().sources_.push_back(this); }

void AudioSource::OnDeactivated() {
  stop();
  std::erase(engine().audio().sources_, this);
}

void AudioSource::update() {
  if (!voice_.isPlaying() && oneShots_.empty()) return;
  const StereoGain now = gain();
  voice_.setGain(now);
  voice_.setPitch(pitch);
  voice_.setLoop(loop);
  std::erase_if(oneShots_, [](const OneShot& shot) { return !shot.voice.isPlaying(); });
  for (OneShot& shot : oneShots_) {
    shot.voice.setGain(now * shot.volumeScale);
    shot.voice.setPitch(pitch);
  }
}

StereoGain AudioSource::gain() const {
  if (mute) return {0, 0};
  const Audio& audio = engine().audio();
  StereoGain heard;
  if (spatialBlend > 0) {
    const StereoGain there = audio.gainAt(object().transform().worldPosition(), minDistance, maxDistance);
    const float blend = std::min(spatialBlend, 1.0f);
    heard = {std::lerp(1.0f, there.left, blend), std::lerp(1.0f, there.right, blend)};
  }
  return heard * (volume * (ignoreListenerVolume ? 1 : audio.volume()));
}

}  // namespace quav
