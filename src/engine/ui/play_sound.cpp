#include "engine/ui/play_sound.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"

namespace quav {

void PlaySound::describe(TypeBuilder<PlaySound>& type) {
  type.base<Component>();
  type.fields<&PlaySound::trigger, &PlaySound::clip, &PlaySound::volume, &PlaySound::pitch>();
  type.operation("Play", &PlaySound::play);
}

void PlaySound::play() {
  if (!clip || !canPlay()) return;
  Audio& audio = engine().audio();
  audio.play({.clip = clip, .gain = StereoGain{} * (volume * audio.volume()), .pitch = pitch});
}

}  // namespace quav
