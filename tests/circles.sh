#!/usr/bin/env bash
# Tells how many modules of each folder include each other in circles, and with the name of a folder which ones.
# A header and the source of its name are one module. `engine.cpp` puts all parts of the engine together, and
# nobody can include it.
cd "$(dirname "$0")/../src"
grep -ro --exclude=engine.cpp '^#include "[a-z0-9_/]*' -- * | sed 's/\.[a-z]*:#include "/ /' |
  awk -v list="${1:-}" '
  function folder(module) { return substr(module, 1, index(module, "/") - 1) }
  folder($1) == folder($2) && $1 != $2 { includes[$1] = includes[$1] " " $2 }
  END {
    for (start in includes) {
      split("", seen)
      count = split(includes[start], queue, " ")
      for (i = 1; i <= count; ++i) {
        if (queue[i] in seen) continue
        seen[queue[i]]
        more = split(includes[queue[i]], others, " ")
        for (j = 1; j <= more; ++j) queue[++count] = others[j]
      }
      if (!(start in seen)) continue
      ++circular[folder(start)]
      if (folder(start) == list) print start
    }
    if (!list) for (name in circular) print circular[name], name
  }' | sort -rn
