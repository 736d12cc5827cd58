#pragma once

#include <malloc.h>

namespace quav {

// A save is a text of megabytes that comes and goes. Memory that stays with the program is much faster than
// new memory; only large pictures, which are gone once the graphics card has them, give theirs back.
inline void keepMemory() {
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  mallopt(M_ARENA_MAX, 1);  // for the threads that read pictures, too
}

}  // namespace quav
