#pragma once

#include <cstddef>
#include <vector>

#include "base/value.h"

namespace quav {

// A note that a voice can sing, as the bytes of a sound file.
struct VoiceNote {
  int number;
  std::vector<std::byte> sound;
};

// The numbers of the notes that a voice has. Throws Error when the patch is wrong.
std::vector<int> voiceNotes(const Value& patch);

// Sings each of them once. docs/music.md tells what a patch can say.
std::vector<VoiceNote> singNotes(const Value& patch);

}  // namespace quav
