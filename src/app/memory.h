#pragma once

#include <malloc.h>

namespace quav {

// A save is a text of megabytes that comes and goes, and so are pictures. Memory that stays with the program is
// much faster than new memory.
inline void keepMemory() {
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_ARENA_MAX, 1);  // for the threads that read pictures, too
}

}  // namespace quav
