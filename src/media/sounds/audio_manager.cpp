#include "media/sounds/audio_manager.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"
#include "engine/scene/component_types.h"
#include "engine/scene/template.h"
#include "foundation/singletons/per_engine.h"
#include "media/midi/midi_manager.h"

namespace quav {
namespace {

PerEngine<std::function<bool()>>& isAmbienceMuted() {
  static auto& isMuted = *new PerEngine<std::function<bool()>>;
  return isMuted;
}

}  // namespace

void AudioManager::PlaySound(const std::shared_ptr<AudioClip>& clip, SoundContext context) {
  if (const auto manager = Instance()) manager->playOnce(clip, context);
}

void AudioManager::PlayBriefly(const std::shared_ptr<AudioClip>& clip, SoundContext context, double seconds) {
  const auto manager = Instance();
  if (!manager) return;
  manager->playOnce(clip, context);
  manager->audioSources_.at(static_cast<std::size_t>(context))
      ->endAt(manager->engine().audio().time() + seconds, seconds / 2);
}

bool AudioManager::CanPlaySound() { return !*isAmbienceMuted() || !(*isAmbienceMuted())(); }
void AudioManager::AskAmbienceMuted(std::function<bool()> isMuted) {
  *isAmbienceMuted() = std::move(isMuted);
}

void AudioManager::OnCreated() {
  for (std::size_t i = 0; i < ContextNames.size(); ++i) {
    audioSources_[i] =
        scene().create("AudioSource" + std::string(ContextNames[i]), &object()).add<AudioSource>();
  }
}

void AudioManager::playOnce(const std::shared_ptr<AudioClip>& clip, SoundContext context) {
  const auto index = static_cast<std::size_t>(context);
  if (!clip || index >= audioSources_.size() || !CanPlaySound()) return;
  AudioSource& source = *audioSources_[index];
  if (context == SoundContext::ANY) return source.playOneShot(clip);
  source.stop();
  source.clip = clip;
  source.play();
}

void AmbientSound::describe(TypeBuilder<AmbientSound>& type) {
  type.base<Component>();
  type.fields<&AmbientSound::isMusic>();
}

void AmbientSound::OnStarted() {
  source_ = object().require<AudioSource>();
  source_->loop = true;
  fullVolume_ = source_->volume;
  OnFrame();
  source_->play();
}

void AmbientSound::OnFrame() {
  if (isMusic) {
    source_->volume = fullVolume_ * MidiManager::Volume();
  } else {
    source_->mute = !AudioManager::CanPlaySound();
  }
}

void AudioSourceTrigger::describe(TypeBuilder<AudioSourceTrigger>& type) {
  type.base<Component>();
  type.fields<&AudioSourceTrigger::audioSource>();
  type.operation("Play", &AudioSourceTrigger::Play);
}

void AudioSourceTrigger::Play() {
  if (audioSource) audioSource->play();
}

void registerSoundTypes(ComponentTypes& types) {
  types.add<AudioManager>();
  types.add<AudioManagerPlaySound>();
  types.add<AmbientSound>();
  types.add<AudioSourceTrigger>();
}

}  // namespace quav
