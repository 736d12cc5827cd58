#!/usr/bin/env bash
# Reads each of the sources that were changed last by itself, or with --all every source. Whole builds compile
# folders together, and do not notice that a file lacks an include.
set -euo pipefail
cd "$(dirname "$(realpath "$0")")/.."
. ./prepare.sh
configure daily
ninja -C build/daily build.ninja >/dev/null  # there may be new sources

if [ "${1:-}" = --all ]; then
  sources=$(find src tests -name '*.cpp')
elif [ "$(git rev-parse --show-toplevel)" != "$PWD" ]; then
  echo "Only Git can tell which sources were changed, and it does not know this folder. --all reads every one." >&2
  exit
else
  changed=$({ git diff --name-only HEAD; git ls-files --others --exclude-standard; git log --name-only --format= -10; } |
    grep -E '^(src|tests)/.*\.(cpp|h)$' | awk '!known[$0]++' || true)
  # A header is read with the source of its name, or else with one that includes it.
  sources=$(for file in $changed; do
    source=${file%.*}.cpp
    [ -f "$source" ] || source=$(grep -rlF --include='*.cpp' "#include \"${file#*/}\"" src tests | sort | head -1 || true)
    echo "$source"
  done | awk '$0 && !known[$0]++' | head -30)
fi

commands=$(awk -F '"' -v root="$PWD/" '
  NR == FNR { wanted[root $0]; next }
  $2 == "command" { command = $0 }
  $2 == "file" && $4 in wanted { print command }' <(echo "$sources") build/daily/compile_commands.json |
  sed 's/^ *"command": "\(.*\)",$/\1/; s/\\\(.\)/\1/g')
if [ -z "$commands" ]; then
  echo "No source was changed lately."
  exit
fi

cd build/daily
ninja --quiet -j "$jobs" $(grep -oP '/build/daily/\K[^ ]*\.pch' <<<"$commands" | sort -u)
# Code would take longer than all the rest, and tells nothing about includes.
xargs -P "$jobs" -d '\n' -I{} sh -c 'said=$({} -fsyntax-only 2>&1) || { echo "$said"; exit 1; }' <<<"$commands" >&2
echo "$(wc -l <<<"$commands") sources compile by themselves."
