#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace quav {

// A note that begins or ends.
struct MidiEvent {
  static constexpr int noteOff = 8, noteOn = 9;

  int type = noteOff;
  int param1 = 0;  // the note, up to 127
  int param2 = 0;  // its velocity, up to 127
  float time = 0;  // in quarter notes

  bool operator==(const MidiEvent&) const = default;
};

// What a song says of one of its tracks. All who perform the track share it.
struct MidiPart {
  std::string name;
  std::vector<MidiEvent> events;  // by time
  float loopStart = -1, loopEnd = -1;
};

// A song as its file tells it; times are in quarter notes.
struct MidiSong {
  static constexpr std::string_view MIDI = "KQ.Midi";  // what the log calls songs

  int format = 0;
  int quarter = 0;    // ticks in a quarter note
  float tempo = 0.5;  // seconds for a quarter note, throughout the song
  float firstEvent = 0, lastEvent = 0;
  float loopStart = 0, loopEnd = 0;
  std::vector<std::shared_ptr<const MidiPart>> parts;
};

// Reads a Standard MIDI File. Gives none, and logs why, when the bytes are broken.
std::shared_ptr<const MidiSong> readMidiSong(std::span<const std::byte> bytes, const std::string& name);

}  // namespace quav
