#!/usr/bin/env bash
# Compiles the 60 sources that were changed last, each by itself as in builds for daily work. Whole builds compile
# folders together, and do not notice that a file lacks an include.
set -euo pipefail
cd "$(dirname "$0")/.."
cmake --preset daily >/dev/null
# A header is compiled with the source of its name.
changed=$({ git diff --name-only HEAD; git log --name-only --format= -200; } | sed -n 's/\.\(cpp\|h\)$/.cpp/p')
targets=()
for source in $(awk '!known[$0]++' <<<"$changed"); do
  grep -qF "\"$PWD/$source\"" build/daily/compile_commands.json && targets+=("$PWD/$source^")
  [ ${#targets[@]} -lt 60 ] || break
done
ninja -C build/daily -k 0 "${targets[@]}"
