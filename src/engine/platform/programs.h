#pragma once

#include <string>
#include <vector>

namespace quav {

// Runs another program to its end and shows nothing of it. It is found as a shell does, but nothing in the
// words means anything to one. Where there is none, nothing happens. Tells whether it was there.
bool runQuietly(std::vector<std::string> words);

}  // namespace quav
