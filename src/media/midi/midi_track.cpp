#include "media/midi/midi_track.h"

#include <algorithm>
#include <ranges>

namespace quav {

const MidiTrack::Heard* MidiTrack::heardAt(double time) const {
  const auto latest = std::ranges::find_if(heard_ | std::views::reverse,
                                           [&](const Heard& heard) { return heard.since <= time; });
  return latest == heard_.rend() ? nullptr : &*latest;
}

void MidiTrack::stopNotes() {
  for (MidiActiveNote& note : note_) note.voice.stop();
  note_.clear();
}

}  // namespace quav
