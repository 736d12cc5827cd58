#include "media/midi/midi_types.h"

#include "engine/scene/component_types.h"
#include "media/midi/midi_manager.h"
#include "media/midi/midi_track_instance.h"

namespace quav {

void registerMidiTypes(ComponentTypes& types) {
  types.add<MidiManager>();
  types.add<MidiTrackData>();
  types.add<MidiTrackInstance>();
}

}  // namespace quav
