#pragma once

#include <cstddef>
#include <vector>

#include "base/value.h"

namespace quav {

// Writes a song that people can read and edit, see docs/music.md, as a Standard MIDI File. Throws Error when
// it is wrong.
std::vector<std::byte> writeMidi(const Value& score);

// "F2", "Bb4", "C#5": the number of a note, where C4 is 60. Throws FormatError.
int noteNumber(std::string_view name);

}  // namespace quav
