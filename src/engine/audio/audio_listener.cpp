#include "engine/audio/audio_listener.h"

#include "engine/audio/audio.h"
#include "engine/engine.h"

namespace quav {

void AudioListener::OnActivated() { engine().audio().listeners_.push_back(this); }
void AudioListener::OnDeactivated() { std::erase(engine().audio().listeners_, this); }

}  // namespace quav
