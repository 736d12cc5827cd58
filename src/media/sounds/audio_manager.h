#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>

#include "engine/audio/audio_source.h"
#include "engine/ui/play_sound.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace quav {

class ComponentTypes;

// Plays short sounds for everybody: taps, coins, menus, errors. The player can silence them all.
class AudioManager : public SingletonBehaviour<AudioManager> {
 public:
  static void describe(TypeBuilder<AudioManager>& type) { type.base<Component>(); }

  // Sounds of ANY overlap; each other context plays one at a time, the last.
  enum class SoundContext { ANY, MENU, ENTITY };
  static constexpr std::array<std::string_view, 3> ContextNames{"Any", "Menu", "Entity"};

  static void PlaySound(const std::shared_ptr<AudioClip>& clip, SoundContext context);
  // Only its first seconds, of something that may be long; not for ANY.
  static void PlayBriefly(const std::shared_ptr<AudioClip>& clip, SoundContext context, double seconds);
  static bool CanPlaySound();
  // Where the player's wish is kept. Until then all is heard.
  static void AskAmbienceMuted(std::function<bool()> isMuted);

  void playOnce(const std::shared_ptr<AudioClip>& clip, SoundContext context);

  void OnCreated() override;

 private:
  std::array<Ref<AudioSource>, ContextNames.size()> audioSources_;
};

// Plays a widget's sound unless the player has silenced them.
class AudioManagerPlaySound : public PlaySound {
 public:
  static void describe(TypeBuilder<AudioManagerPlaySound>& type) { type.base<PlaySound>(); }
  bool canPlay() const override { return AudioManager::CanPlaySound() && PlaySound::canPlay(); }
};

// A sound of the place, such as the surf: its object's source plays it over and over.
class AmbientSound : public Component {
 public:
  static void describe(TypeBuilder<AmbientSound>& type);
  void OnStarted() override;
  void OnFrame() override;

  bool isMusic = false;  // which has a volume of its own

 private:
  Ref<AudioSource> source_;
  float fullVolume_ = 1;
};

// Lets animations and buttons play a source of the same template.
class AudioSourceTrigger : public Component {
 public:
  static void describe(TypeBuilder<AudioSourceTrigger>& type);
  void Play();

  Ref<AudioSource> audioSource;
};

void registerSoundTypes(ComponentTypes& types);

}  // namespace quav
