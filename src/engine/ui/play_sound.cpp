#include "engine/ui/play_sound.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"

namespace quav {

void PlaySound::describe(TypeBuilder<PlaySound>& type) {
  type.base<Component>();
  type.field("trigger", &PlaySound::trigger);
  type.field("clip", &PlaySound::clip);
  type.field("volume", &PlaySound::volume);
  type.field("pitch", &PlaySound::pitch);
  type.operation("Play", &PlaySound::play);
}

void PlaySound::play() {
  if (!clip || !canPlay()) return;
  Audio& audio = engine().audio();
  audio.play({.clip = clip, .gain = StereoGain{} * (volume * audio.volume()), .pitch = pitch});
}

}  // namespace quav
